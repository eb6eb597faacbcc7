import type { ApiReply, Id } from '@/api/records/reply'
import { acceptedByCode, findRecord, recordIn } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'

export type TaskCall = (task: { task_id: Id }) => Promise<ApiReply>

export interface TaskCalls {
  query: TaskCall
  /** After ten minutes the service is asked to give up, and says what has come of it. */
  markTimeout: TaskCall
}

export interface TaskEnd {
  result?: Record<string, any>
  /** Why there is none; empty when the time was over. */
  error: string
}

const every = 5000
const timeLimit = 600_000
const [done, failed] = [2, 3]

export const dataOf = (reply: ApiReply | null | undefined) => recordIn(reply?.data ?? reply)
export const isRunning = ({ status }: Record<string, any>) => [0, 1].includes(Number(status))

export function endOf({ status, result, error_msg }: Record<string, any>): TaskEnd {
  const found = Number(status) === done ? findRecord(result) : undefined
  return { result: found, error: String(error_msg || '生成失败，请重试') }
}

/** Waits for one task at a time, also through a lost connection, and tells once how it has ended. */
export function useMeetingTask({ query, markTimeout }: TaskCalls, onEnd: (end: TaskEnd) => void) {
  let startedAt = 0
  let marking = false
  let end: TaskEnd | undefined
  const { start, stop } = usePoll(look, { isDone: (found) => Boolean((end = found)), every, overlaps: true })

  async function look(task_id: Id) {
    const reply = await query({ task_id })
    if (!acceptedByCode(reply)) return undefined
    const task = dataOf(reply)
    return isRunning(task) ? endLate(task_id) : endOf(task)
  }

  async function endLate(task_id: Id) {
    if (marking || Date.now() - startedAt < timeLimit) return undefined
    marking = true
    const reply = await markTimeout({ task_id }).catch(() => null)
    marking = false
    if (!acceptedByCode(reply)) return undefined
    const task = dataOf(reply)
    return Number(task.status) === failed ? { error: '' } : endOf(task)
  }

  async function watch(task_id: Id, since = Date.now()) {
    startedAt = since
    if ((await start(task_id)) === 'done') onEnd(end!)
  }

  return { watch, stop }
}
