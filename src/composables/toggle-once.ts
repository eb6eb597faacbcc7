import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { onHide } from '@/platform/page-hooks'

interface Toggle<Data> {
  id: Id
  /** The state on the screen, before the tap. */
  isOn: boolean
  send: () => Promise<ApiReply<Data>>
  /** Loads the current state from the service. */
  loadIsOn: () => Promise<boolean>
}

/**
 * Returns a function for requests that switch a state on or off, such as a like.
 *
 * If the reply to such a request is lost, sending it again could undo it. So the current state is loaded first, and
 * nothing is sent if the service already has the state that the user wants.
 */
export function toggleOnce({ changesElsewhere = true } = {}) {
  /** Ids whose last request had no clear reply. */
  const unsure = new Set<string>()
  /**
   * The ids whose state was loaded since the user last left the page; undefined until the user first leaves it.
   *
   * While the user is away, another page or another login may change the states. So the state of each id is loaded
   * once before its next request.
   */
  let loadedIds: Set<string> | undefined
  if (changesElsewhere) onHide(() => (loadedIds = new Set()))

  return async <Data>({ id, isOn, send, loadIsOn }: Toggle<Data>): Promise<ApiReply<Data>> => {
    const key = String(id)
    const isAlreadySwitched = async () => {
      const isOnNow = await loadIsOn()
      unsure.delete(key)
      loadedIds?.add(key)
      return isOnNow !== isOn
    }
    const success = { code: 200, success: true }
    if (unsure.has(key) && (await isAlreadySwitched())) return success
    // If the state cannot be loaded, we trust the state on the screen.
    if (loadedIds?.has(key) === false && (await isAlreadySwitched().catch(() => false))) return success
    const sent = send()
    if (!isOutcomeUnknown(await outcomeOf(sent))) return sent
    unsure.add(key)
    return (await isAlreadySwitched().catch(() => false)) ? success : sent
  }
}
