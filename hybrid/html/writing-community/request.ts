import { isServiceReply } from '@/api/outcomes'
import { hasSuccessCode, replyText } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { request, type HttpReply } from '@/platform/http'
import { appBridge } from '@/platform/app-bridge'
import { prepareReplyData } from './assets'
import { session } from './session'

const timeoutMs = 35_000
const uploadTimeoutMs = 120_000

const noConnectionText = '网络连接失败'
type ServiceFile = 'writing_community' | 'writing_chapter_source' | 'chirp_wallet' | 'discover' | 'index'

/** The message to the user if the service refuses a request without giving a reason. */
const refusalTexts: Partial<Record<ServiceFile, string>> = { writing_chapter_source: '暂时无法读取作品章节' }

async function sendRequest(file: ServiceFile, params: object, body: unknown): Promise<HttpReply> {
  try {
    return await request({
      url: `${session.origin}/api/${file}.php`,
      params: params as Record<string, unknown>,
      data: body,
      headers: session.token ? { Authorization: `Bearer ${session.token}` } : {},
      timeout: body instanceof FormData ? uploadTimeoutMs : timeoutMs,
    })
  } catch {
    return { status: 0, headers: {}, data: undefined }
  }
}

/**
 * Sends a request to a file of the service, and resolves with the `data` of the reply. It is a POST request if there
 * is a `body`.
 *
 * Rejects with an `ApiError`. Its `message` can be shown to the user, and `isOutcomeUnknown` tells whether the
 * service may have carried out the request all the same.
 */
export async function apiRequest<T = any>(
  file: ServiceFile,
  action: string,
  params: object = {},
  body?: unknown,
): Promise<T> {
  const reply = await sendRequest(file, { action, ...params }, body)
  const { status, data } = reply
  if (hasSuccessCode(data)) return prepareReplyData(data.data)

  const isReplyLost = !isServiceReply(reply)
  if (isReplyLost || typeof data !== 'object') {
    const lostText = body === undefined ? noConnectionText : `${noConnectionText}，请稍后重试`
    throw createApiError({ message: status === 404 ? '创作社区服务暂未开放' : lostText, isReplyLost })
  }
  if (Number(data.code) === 401 && session.token) await appBridge.checkLogin?.()
  const message = replyText(data, refusalTexts[file] ?? '操作失败')
  throw createApiError({ message, code: data.code, response: { status }, isReplyLost })
}

export const writingV2Request = <T = any>(action: string, params: object = {}, body?: unknown): Promise<T> =>
  apiRequest<T>('writing_community', action, params, body)
