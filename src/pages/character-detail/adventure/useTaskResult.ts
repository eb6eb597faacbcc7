import { api } from '@/api'
import type { PlayTask } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'

type TaskResult =
  | { state: 'back'; data: PlayTask }
  | { state: 'lost' }
  /** The adventure takes too long to wait for. It may still succeed, and the user has paid for it. */
  | { state: 'slow' }

const doneStatus = 2
const failedStatus = 3

/**
 * Waits until a character has returned from its adventure. Resolves with undefined if the dialog was closed
 * meanwhile.
 */
export function useTaskResult() {
  let data: PlayTask = {}
  const { start } = usePoll((task_id: Id) => api.getGuguPlayTaskStatus({ task_id }), {
    isDone(reply) {
      data = replyData(reply)
      return [doneStatus, failedStatus].includes(Number(data.status))
    },
    intervalMs: 3000,
    maxChecks: 120,
  })

  return async function waitForResult(taskId: Id): Promise<TaskResult | undefined> {
    const end = await start(taskId)
    if (end === 'stopped') return undefined
    if (end === 'limit') return { state: 'slow' }
    return Number(data.status) === doneStatus ? { state: 'back', data } : { state: 'lost' }
  }
}
