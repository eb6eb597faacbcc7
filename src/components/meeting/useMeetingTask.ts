import { outcomeOf } from '@/api/outcomes'
import type { MeetingResult, MeetingTask } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, parseRecord, type ReplyFields } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'

export type TaskCall<Reply = any> = (task: { task_id: Id }) => Promise<ApiReply<Reply>>

export interface TaskCalls {
  query: TaskCall<MeetingTask>
  /** After ten minutes the service is asked to give up. */
  markTimeout: TaskCall
}

/** What differs from one kind of meeting to another. */
export interface TaskOptions {
  progressOf?: (status: unknown) => 'running' | 'done' | 'failed'
  /** Said when the time is over. Left out where the service then says what has come of the task. */
  timeoutText?: string
  /** Each look waits for the answer to the one before. */
  waitsForReply?: boolean
}

export interface TaskEnd {
  result?: MeetingResult
  /** Why there is none; empty when the service has ended it for its time. */
  error: string
}

const intervalMs = 5000
const timeLimit = 600_000
const noneThere = 404

/** What the service says about a task; undefined of one that it does not have. Rejects while it does not say. */
export async function askAbout<Data>(call: Promise<ApiReply<Data>>): Promise<ReplyFields<Data> | undefined> {
  const reply = await outcomeOf(call)
  if (hasSuccessCode(reply)) return replyData(reply)
  if (Number(reply?.code) === noneThere) return undefined
  throw reply
}

const numbers = ['running', 'running', 'done'] as const
const byNumber = (status: unknown) => numbers[Number(status)] ?? 'failed'

/** Waits for one task at a time, also through a lost connection, and tells once how it has ended. */
export function useMeetingTask(
  { query, markTimeout }: TaskCalls,
  onEnd: (end: TaskEnd) => void,
  { progressOf = byNumber, timeoutText, waitsForReply = false }: TaskOptions = {},
) {
  let startedAt = 0
  let marking = false
  let end: TaskEnd | undefined
  const { start, stop } = usePoll(look, {
    isDone: (found) => Boolean((end = found)),
    intervalMs,
    canOverlap: !waitsForReply,
    timeLimitMs: () => (timeoutText ? startedAt + timeLimit - Date.now() : Infinity),
  })

  /** Undefined while it runs. */
  function endOf({ status, result, error_msg }: MeetingTask): TaskEnd | undefined {
    const progress = progressOf(status)
    if (progress === 'running') return undefined
    const found = progress === 'done' ? parseRecord(result) : undefined
    return { result: found, error: String(error_msg || '生成失败，请重试') }
  }

  async function look(task_id: Id) {
    const reply = await query({ task_id })
    if (!hasSuccessCode(reply)) return undefined
    return endOf(replyData(reply)) ?? (timeoutText ? undefined : endLate(task_id))
  }

  async function endLate(task_id: Id) {
    if (marking || Date.now() - startedAt < timeLimit) return undefined
    marking = true
    const reply = await markTimeout({ task_id }).catch(() => null)
    marking = false
    if (!hasSuccessCode(reply)) return undefined
    const task: MeetingTask = replyData(reply)
    return progressOf(task.status) === 'failed' ? { error: '' } : endOf(task)
  }

  async function watch(task_id: Id, since = Date.now()) {
    startedAt = since
    const way = await start(task_id)
    if (way === 'done') return onEnd(end!)
    if (way === 'stopped') return
    markTimeout({ task_id }).catch(() => {})
    onEnd({ error: timeoutText! })
  }

  return { watch, stop, endOf }
}
