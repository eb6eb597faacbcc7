import { outcomeOf } from '@/api/outcomes'
import type { MeetingResult, MeetingTask } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, parseRecord, type ReplyFields } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'

export type TaskCall<Reply = any> = (task: { task_id: Id }) => Promise<ApiReply<Reply>>

export interface TaskCalls {
  loadTask: TaskCall<MeetingTask>
  /** Tells the service to give up a task that has been running for ten minutes. */
  markTimeout: TaskCall
}

/**
 * Options for the two kinds of discussions between AI characters, about a new story or about a new chapter. The
 * service handles them differently.
 */
export interface TaskOptions {
  progressOf?: (status: unknown) => 'running' | 'done' | 'failed'
  /**
   * If this text is set, the app stops waiting for a discussion after ten minutes and shows the text. Otherwise the
   * app calls `markTimeout`, and the service replies whether the discussion has failed.
   */
  timeoutText?: string
  /** Waits for the reply to one status request before the next is sent. */
  waitsForReply?: boolean
}

export interface TaskEnd {
  result?: MeetingResult
  /** Why there is no result. Empty if the service has ended the task because of the time limit. */
  error: string
}

const intervalMs = 5000
const timeLimitMs = 600_000
/**
 * If the phone has slept past the time limit, the app goes on asking for this time. The discussion may have ended
 * meanwhile, but phones are often offline for some seconds after they wake up.
 */
const timeAfterSleepMs = 60_000
const notFoundCode = 404

/** Returns the data of a reply, or undefined if the service has no such task. Rejects if the request has failed. */
export async function dataIfFound<Data>(
  call: Promise<ApiReply<Data>>,
): Promise<ReplyFields<Data> | undefined> {
  const reply = await outcomeOf(call)
  if (hasSuccessCode(reply)) return replyData(reply)
  if (Number(reply?.code) === notFoundCode) return undefined
  throw reply
}

const numericProgress = ['running', 'running', 'done'] as const
const progressByNumber = (status: unknown) => numericProgress[Number(status)] ?? 'failed'

/**
 * Checks every few seconds whether a task (a discussion between AI characters) has ended, and then calls `onEnd`
 * once. Failed requests are ignored. Only one task is watched at a time: a new one replaces the one before.
 */
export function useTaskWatcher(
  { loadTask, markTimeout }: TaskCalls,
  onEnd: (end: TaskEnd) => void,
  { progressOf = progressByNumber, timeoutText, waitsForReply = false }: TaskOptions = {},
) {
  let startedAt = 0
  let isMarkingTimeout = false
  let taskEnd: TaskEnd | undefined
  const { start, stop } = usePoll(checkTask, {
    handleReply: (found) => Boolean((taskEnd = found)),
    intervalMs,
    canOverlap: !waitsForReply,
    timeLimitMs: () => (timeoutText ? startedAt + timeLimitMs - Date.now() : Infinity),
  })

  function endOf({ status, result, error_msg }: MeetingTask): TaskEnd | undefined {
    const progress = progressOf(status)
    if (progress === 'running') return undefined
    const taskResult = progress === 'done' ? parseRecord(result) : undefined
    return { result: taskResult, error: String(error_msg || '生成失败，请重试') }
  }

  async function checkTask(task_id: Id) {
    const reply = await loadTask({ task_id })
    if (!hasSuccessCode(reply)) return undefined
    return endOf(replyData(reply)) ?? (timeoutText ? undefined : endIfTimedOut(task_id))
  }

  async function endIfTimedOut(task_id: Id) {
    if (isMarkingTimeout || Date.now() - startedAt < timeLimitMs) return undefined
    isMarkingTimeout = true
    const reply = await markTimeout({ task_id }).catch(() => null)
    isMarkingTimeout = false
    if (!hasSuccessCode(reply)) return undefined
    const task: MeetingTask = replyData(reply)
    return progressOf(task.status) === 'failed' ? { error: '' } : endOf(task)
  }

  async function pollMeetingTask(task_id: Id, since = Date.now()) {
    startedAt = since
    let outcome = await start(task_id)
    const hasSlept = Date.now() - startedAt > timeLimitMs + 2 * intervalMs
    if (outcome === 'limit' && hasSlept) {
      startedAt = Date.now() - timeLimitMs + timeAfterSleepMs
      outcome = await start(task_id)
    }
    if (outcome === 'done') return onEnd(taskEnd!)
    if (outcome === 'stopped') return
    markTimeout({ task_id }).catch(() => {})
    onEnd({ error: timeoutText! })
  }

  return { pollMeetingTask, stop, endOf }
}
