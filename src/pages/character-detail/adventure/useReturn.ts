import { api } from '@/api'
import type { PlayTask } from '@/api/records/gugu'
import type { Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'

type Return =
  | { state: 'back'; data: PlayTask }
  | { state: 'lost' }
  /** It may still be under way, and is paid for. */
  | { state: 'slow' }

const done = 2
const failed = 3

/** Waits for a character to come back from an adventure. Resolves with nothing when nobody waits any more. */
export function useReturn() {
  let data: PlayTask = {}
  const { start } = usePoll((task_id: Id) => api.getGuguPlayTaskStatus({ task_id }), {
    isDone(reply) {
      data = replyData(reply)
      return [done, failed].includes(Number(data.status))
    },
    intervalMs: 3000,
    maxChecks: 120,
  })

  return async function waitFor(task: Id): Promise<Return | undefined> {
    const end = await start(task)
    if (end === 'stopped') return undefined
    if (end === 'limit') return { state: 'slow' }
    return Number(data.status) === done ? { state: 'back', data } : { state: 'lost' }
  }
}
