import { isUnanswered } from '@/api/answers'
import type { ApiReply, Id } from '@/api/records/reply'
import { recordIn } from '@/api/replies'
import { askAbout, dataOf } from './useMeetingTask'

export interface LatestTask {
  task_id: Id
  status: number | string
  created_at?: string
  /** What it was begun with. */
  payload?: unknown
  result?: unknown
}

/**
 * The user's last task in one place, where the service keeps it. A task that was paid for is there although the answer
 * to its beginning was lost: it is found instead of being begun again.
 */
export function useLatestTask(ask?: () => Promise<ApiReply>) {
  /** The last one that the service has told of: empty for none, undefined while that is unknown. */
  let known: Id | undefined
  /** What a task without an answer was to be about. */
  let lost: string | undefined

  /** Rejects while the service does not say whether there is one. */
  const look = async (): Promise<Partial<LatestTask>> => recordIn((await askAbout(ask!()))?.task)

  async function find(): Promise<LatestTask | undefined> {
    const task = await look()
    known = task.task_id ?? ''
    return task.task_id ? (task as LatestTask) : undefined
  }

  /** Undefined for one that was not begun; says so when nobody can tell. */
  async function findLost(): Promise<ApiReply | undefined> {
    if (!ask) return undefined
    const task = await look().catch(() => undefined)
    if (!task) return { code: 0, msg: '暂时无法确认会议是否已经开始，请稍后再试' }
    lost = undefined
    const isNew = task.task_id && known !== undefined && String(task.task_id) !== String(known)
    return isNew ? { code: 200, data: task } : undefined
  }

  async function send(subject: string, start: () => Promise<ApiReply>): Promise<ApiReply> {
    const found = lost === subject ? await findLost() : undefined
    if (found) return found
    const reply = await start().catch((failure) => failure)
    if (!isUnanswered(reply)) return reply
    lost = subject
    return (await findLost()) ?? reply
  }

  /** Resolves with the answer, or with why there is none. */
  async function begin(subject: string, start: () => Promise<ApiReply>) {
    const reply = await send(subject, start)
    known = dataOf(reply).task_id ?? known
    return reply
  }

  return { find, begin }
}
