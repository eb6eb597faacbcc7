import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { onHide } from '@/platform/page-hooks'

interface Toggle<Data> {
  id: Id
  /** The state on the screen, before the tap. */
  isOn: boolean
  send: () => Promise<ApiReply<Data>>
  checkIsOn: () => Promise<boolean>
}

/**
 * Returns a function for requests that switch a state on or off, such as a like.
 *
 * If the reply to such a request is lost, sending it again could undo it. So the current state is loaded first, and
 * nothing is sent if the service already has the state that the user wants.
 */
export function createToggleSender({ changesElsewhere = true } = {}) {
  /** The ids of the items, such as comments, for which it is unknown whether the service has saved the last tap. */
  const uncertainIds = new Set<string>()
  /**
   * The ids of the items, such as comments, whose state was checked since the user last left this page. On another
   * page the user may have liked an item, so its state is checked before the next tap on it is sent.
   *
   * Undefined until the user first leaves the page: no such check is needed before that.
   */
  let loadedIds: Set<string> | undefined
  if (changesElsewhere) onHide(() => (loadedIds = new Set()))

  return async <Data>({ id, isOn, send, checkIsOn }: Toggle<Data>): Promise<ApiReply<Data>> => {
    const key = String(id)
    const isAlreadySwitched = async () => {
      const isOnNow = await checkIsOn()
      uncertainIds.delete(key)
      loadedIds?.add(key)
      return isOnNow !== isOn
    }
    const success = { code: 200, success: true }
    if (uncertainIds.has(key) && (await isAlreadySwitched())) return success
    // The user may have liked the item on another page. So check its state first, and send nothing if it is already
    // the one that the user wants. If the check fails, send the request anyway.
    if (loadedIds?.has(key) === false && (await isAlreadySwitched().catch(() => false))) return success
    const request = send()
    if (!isOutcomeUnknown(await outcomeOf(request))) return request
    uncertainIds.add(key)
    return (await isAlreadySwitched().catch(() => false)) ? success : request
  }
}
