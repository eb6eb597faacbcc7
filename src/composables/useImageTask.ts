import { api } from '@/api'
import { isReplyLost, outcomeOf } from '@/api/outcomes'
import type { IsWanted } from '@/api/quote'
import type { MapRequest, ImageTask } from '@/api/records/image-task'
import type { ApiReply, Id } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import { usePoll } from './usePoll'

export type ImageOutcome =
  | { ok: true; data: ImageTask }
  /**
   * `error` is empty if the service gives no reason. `stateAtTimeout` is set if the image was not ready within the
   * time limit: `drawing` means that the service is still drawing it, `unknown` that the service could not be
   * reached.
   */
  | { ok: false; error: string; isGone?: true; stateAtTimeout?: 'drawing' | 'unknown' }

/** Called with the status of the task: 0 waiting, 1 being drawn, 2 done, 3 failed. */
type OnStatus = (status: number) => void

/**
 * Asks the service to draw an image, and resolves with the id of the drawing task. Call this in the `send` option of
 * `sendPaidRequest`.
 *
 * Rejects if the service refuses. If the reply was lost, or reports a success without an id, the error has
 * `isReplyLost`, because the service may be drawing the image all the same.
 */
export async function submitImageTask(
  request: MapRequest,
  isWanted: IsWanted,
): Promise<ApiReply<{ task_id: Id }>> {
  isWanted.markSent?.()
  const reply = await outcomeOf(api.submitImageTaskApi(request))
  const { task_id } = replyData(reply)
  if (task_id) return { code: 200, data: { task_id } }
  const isLost = isSuccess(reply) || isReplyLost(reply)
  const message = (!isLost && readableReason(reply)) || '提交失败'
  throw createApiError({ message, response: reply?.response, isReplyLost: isLost })
}

/** Loads the result of a task. Resolves with undefined while the image is being drawn. */
export async function checkImageTask(
  task_id: Id,
  onStatus: OnStatus = () => {},
): Promise<ImageOutcome | undefined> {
  const reply = await outcomeOf(api.checkImageTaskStatusApi({ task_id }))
  if (Number(reply?.code) === 404)
    return { ok: false, error: '生成任务不存在或已过期，请重新生成', isGone: true }
  if (reply instanceof Error) throw reply
  const data = replyData(reply)
  const status = Number(data.status)
  onStatus(status)
  if (status === 2) return { ok: true, data }
  if (status !== 3) return undefined
  return { ok: false, error: data.error_message || replyText(data, data.error || '') }
}

export const imageUrlIn = (data: ImageTask): string =>
  data.result_image_url || data.image_url || data.map_url || ''

/**
 * Waits until the service has drawn an image. If the page stops waiting, the service still finishes the image: store the
 * task's id to load it later.
 */
export function useImageTask(onStatus?: OnStatus) {
  let outcome: ImageOutcome | undefined
  let hasLastCheckFailed = true
  let currentLimitMs = 0
  async function check(id: Id) {
    hasLastCheckFailed = true
    const result = await checkImageTask(id, onStatus)
    hasLastCheckFailed = false
    return result
  }
  const { start, stop } = usePoll(check, {
    handleReply: (result) => Boolean((outcome = result)),
    intervalMs: 3000,
    timeLimitMs: () => currentLimitMs,
  })

  async function pollImageTask(taskId: Id, timeLimit = Infinity): Promise<ImageOutcome> {
    currentLimitMs = timeLimit
    const end = await start(taskId)
    if (end === 'done') return outcome!
    if (end === 'stopped') return { ok: false, error: 'cancelled' }
    return { ok: false, error: 'timeout', stateAtTimeout: hasLastCheckFailed ? 'unknown' : 'drawing' }
  }

  return { pollImageTask, cancel: stop }
}
