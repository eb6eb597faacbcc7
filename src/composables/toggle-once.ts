import { isUndecided, outcomeOf } from '@/api/answers'
import type { ApiReply, Id } from '@/api/records/reply'
import { onHide } from '@/platform/page-hooks'

interface Toggle<Data> {
  id: Id
  /** As the user sees it. */
  isOn: boolean
  send: () => Promise<ApiReply<Data>>
  /** How it stands at the service; rejects while that is unknown. */
  ask: () => Promise<boolean>
}

/**
 * For what each request turns around, such as a like. One that nobody has decided may have done so, and the next one
 * would undo it: how things stand is asked before anything is sent again. The reply says no more than yes then.
 */
export function toggleOnce({ changesElsewhere = true } = {}) {
  const unsure = new Set<string>()
  /** Asked since the page was last left, if ever. Another page may have changed it, or a login what its reader sees. */
  let asked: Set<string> | undefined
  if (changesElsewhere) onHide(() => (asked = new Set()))

  return async <Data>({ id, isOn, send, ask }: Toggle<Data>): Promise<ApiReply<Data>> => {
    const key = String(id)
    const isDone = async () => {
      const isOnNow = await ask()
      unsure.delete(key)
      asked?.add(key)
      return isOnNow !== isOn
    }
    const done = { code: 200, success: true }
    if (unsure.has(key) && (await isDone())) return done
    // As a rule nothing has changed: where nobody can say, it counts as it is shown.
    if (asked?.has(key) === false && (await isDone().catch(() => false))) return done
    const sent = send()
    if (!isUndecided(await outcomeOf(sent))) return sent
    unsure.add(key)
    return (await isDone().catch(() => false)) ? done : sent
  }
}
