import { api } from '@/api'
import type { AdventureProgress } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'

type TaskResult =
  | { state: 'done'; task: AdventureProgress }
  | { state: 'failed' }
  /**
   * AI has not finished the image of the adventure within the time limit. It may still finish it later, so this is
   * not shown as a failure.
   */
  | { state: 'slow' }

const doneStatus = 2
const failedStatus = 3

/**
 * Waits until a character has returned from its adventure. Resolves with undefined if the dialog was closed
 * meanwhile.
 */
export function useTaskResult() {
  let task: AdventureProgress = {}
  const { start } = usePoll((task_id: Id) => api.getGuguPlayTaskStatus({ task_id }), {
    handleReply(reply) {
      task = replyData(reply)
      return [doneStatus, failedStatus].includes(Number(task.status))
    },
    intervalMs: 3000,
    maxRequests: 120,
  })

  return async function waitForResult(taskId: Id): Promise<TaskResult | undefined> {
    const endReason = await start(taskId)
    if (endReason === 'stopped') return undefined
    if (endReason === 'limit') return { state: 'slow' }
    return Number(task.status) === doneStatus ? { state: 'done', task } : { state: 'failed' }
  }
}
