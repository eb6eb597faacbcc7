import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { ApiReply, Id } from '@/api/records/reply'
import { failureOf } from '@/api/request-client'
import { accepted, recordIn, replyText } from '@/api/replies'
import { usePoll } from './usePoll'

export type ImageOutcome = { ok: true; data: Record<string, any> } | { ok: false; error: string }

/** Begins a picture. Rejects with the service's reason, or unanswered when nobody knows whether it was begun. */
export async function submitImageTask(type: 'cover' | 'portrait' | 'map', params: object): Promise<Id> {
  const reply: ApiReply = await api.submitImageTaskApi({ type, params }).catch((failure) => failure)
  const { task_id } = recordIn(reply?.data ?? reply)
  if (task_id) return task_id
  const isLost = accepted(reply) || isUnanswered(reply)
  throw failureOf({ message: (!isLost && reply.msg) || '提交失败', isUnanswered: isLost })
}

/** What has come of a picture; undefined while it is being drawn. */
export async function lookAtImageTask(task_id: Id): Promise<ImageOutcome | undefined> {
  const reply = await api.checkImageTaskStatusApi({ task_id })
  const data = recordIn(reply?.data ?? reply)
  if (Number(data.status) === 2) return { ok: true, data }
  if (Number(data.status) !== 3) return undefined
  return { ok: false, error: data.error_message || replyText(data, data.error || '生成失败') }
}

export const imageIn = (data: Record<string, any>): string =>
  data.result_image_url || data.image_url || data.map_url || ''

/**
 * Waits for a picture that the service draws, one at a time. It goes on being drawn when nobody waits any more: whoever
 * keeps the task's id can fetch it later.
 */
export function useImageTask() {
  let outcome: ImageOutcome | undefined
  let limit = 0
  const { start, stop } = usePoll(lookAtImageTask, {
    isDone: (found) => Boolean((outcome = found)),
    every: 3000,
    timeLimit: () => limit,
  })

  async function pollImageTask(taskId: Id, timeLimit = 300_000): Promise<ImageOutcome> {
    limit = timeLimit
    const end = await start(taskId)
    if (end === 'done') return outcome!
    return { ok: false, error: end === 'limit' ? 'timeout' : 'cancelled' }
  }

  return { pollImageTask, cancel: stop }
}
