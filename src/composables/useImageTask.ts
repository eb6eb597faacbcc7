import { api } from '@/api'
import { isUnanswered, outcomeOf } from '@/api/answers'
import type { StillWanted } from '@/api/quote'
import type { ImageOrder, ImageTask } from '@/api/records/image-task'
import type { ApiReply, Id } from '@/api/records/reply'
import { failureOf } from '@/api/request-client'
import { accepted, dataOf, readableReason, replyText } from '@/api/replies'
import { usePoll } from './usePoll'

export type ImageOutcome =
  | { ok: true; data: ImageTask }
  /**
   * The error is empty where the service gives no reason. A picture that is `late` was still being drawn when the time was
   * over, or the service could not be asked.
   */
  | { ok: false; error: string; isGone?: true; late?: 'drawn' | 'unknown' }

/** 0 while it waits, then 1, and 2 or 3 for the end. */
type NoteStatus = (status: number) => void

/**
 * Begins a picture, as an order of `askOnce`. Rejects with the service's reason, or unanswered when nobody knows whether
 * it was begun.
 */
export async function submitImageTask(
  picture: ImageOrder,
  isWanted: StillWanted,
): Promise<ApiReply<{ task_id: Id }>> {
  isWanted.leaves?.()
  const reply = await outcomeOf(api.submitImageTaskApi(picture))
  const { task_id } = dataOf(reply)
  if (task_id) return { code: 200, data: { task_id } }
  const isLost = accepted(reply) || isUnanswered(reply)
  const message = (!isLost && readableReason(reply)) || '提交失败'
  throw failureOf({ message, response: reply?.response, isUnanswered: isLost })
}

/** What has come of a picture; undefined while it is being drawn. */
export async function lookAtImageTask(
  task_id: Id,
  noteStatus: NoteStatus = () => {},
): Promise<ImageOutcome | undefined> {
  const reply = await outcomeOf(api.checkImageTaskStatusApi({ task_id }))
  if (Number(reply?.code) === 404)
    return { ok: false, error: '生成任务不存在或已过期，请重新生成', isGone: true }
  if (reply instanceof Error) throw reply
  const data = dataOf(reply)
  const status = Number(data.status)
  noteStatus(status)
  if (status === 2) return { ok: true, data }
  if (status !== 3) return undefined
  return { ok: false, error: data.error_message || replyText(data, data.error || '') }
}

export const imageIn = (data: ImageTask): string =>
  data.result_image_url || data.image_url || data.map_url || ''

/**
 * Waits for a picture that the service draws, one at a time. It goes on being drawn when nobody waits any more: whoever
 * keeps the task's id can fetch it later.
 */
export function useImageTask(noteStatus?: NoteStatus) {
  let outcome: ImageOutcome | undefined
  let isUnknown = true
  let limit = 0
  async function look(id: Id) {
    isUnknown = true
    const found = await lookAtImageTask(id, noteStatus)
    isUnknown = false
    return found
  }
  const { start, stop } = usePoll(look, {
    isDone: (found) => Boolean((outcome = found)),
    every: 3000,
    timeLimit: () => limit,
  })

  async function pollImageTask(taskId: Id, timeLimit = Infinity): Promise<ImageOutcome> {
    limit = timeLimit
    const end = await start(taskId)
    if (end === 'done') return outcome!
    if (end === 'stopped') return { ok: false, error: 'cancelled' }
    return { ok: false, error: 'timeout', late: isUnknown ? 'unknown' : 'drawn' }
  }

  return { pollImageTask, cancel: stop }
}
