import { isServiceReply } from '@/api/outcomes'
import { hasSuccessCode, replyText } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { request, type HttpReply } from '@/platform/http'
import { appBridge } from '@/platform/app-bridge'
import { withAssets } from './assets'
import { session } from './session'

const longestWait = 35_000
/** With pictures. */
const longestUpload = 120_000

const noConnection = '网络连接失败'
type File = 'writing_community' | 'writing_chapter_source' | 'chirp_wallet' | 'discover' | 'index'

/** What is said where the service refuses without a reason. */
const refusals: Partial<Record<File, string>> = { writing_chapter_source: '暂时无法读取作品章节' }

async function ask(file: File, params: object, body: unknown): Promise<HttpReply> {
  try {
    return await request({
      url: `${session.origin}/api/${file}.php`,
      params: params as Record<string, unknown>,
      data: body,
      headers: session.token ? { Authorization: `Bearer ${session.token}` } : {},
      timeout: body instanceof FormData ? longestUpload : longestWait,
    })
  } catch {
    return { status: 0, headers: {}, data: undefined }
  }
}

/**
 * One call of a file of the service, and the `data` of its answer; a POST when there is a body. Rejects with words for
 * the user and the `code` that the service has given; `isReplyLost` tells a refusal from silence, and `response` a
 * service that has failed.
 */
export async function serviceRequest<T = any>(
  file: File,
  action: string,
  params: object = {},
  body?: unknown,
): Promise<T> {
  const reply = await ask(file, { action, ...params }, body)
  const { status, data } = reply
  if (hasSuccessCode(data)) return withAssets(data.data)

  const isReplyLost = !isServiceReply(reply)
  if (isReplyLost || typeof data !== 'object') {
    const lost = body === undefined ? noConnection : `${noConnection}，请稍后重试`
    throw createApiError({ message: status === 404 ? '创作社区服务暂未开放' : lost, isReplyLost })
  }
  if (Number(data.code) === 401 && session.token) await appBridge.checkLogin?.()
  const message = replyText(data, refusals[file] ?? '操作失败')
  throw createApiError({ message, code: data.code, response: { status }, isReplyLost })
}

export const writingV2Request = <T = any>(action: string, params: object = {}, body?: unknown): Promise<T> =>
  serviceRequest<T>('writing_community', action, params, body)
