import type { IsWanted } from '@/api/quote'
import { findOrConfirmRetry } from '@/composables/find-or-confirm-retry'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

interface PendingRequest<Body> {
  body: Body
  /**
   * The ids of the records, such as orders, that existed before the request. If there is another record later, the
   * service has carried out the request. Null if the records could not be loaded.
   */
  known: string[] | null
}

/**
 * Stores the last request that spends money or points, in case its reply is lost. The request stays on the device
 * even if the app closes.
 *
 * Such a request creates a record, for example an order. If a record appears that did not exist before the request,
 * the service has carried out the request. `loadRecordIds` loads the ids of these records.
 */
export function pendingRequestStore<Body>(key: string, loadRecordIds: (body: Body) => Promise<string[]>) {
  const forget = () => removeStorage(key)
  const read = () => getStorage<PendingRequest<Body>>(key) || undefined

  /**
   * Whether the service has carried out the stored request. If so, the request is deleted from the device. Rejects if
   * the records cannot be loaded.
   */
  async function wasCarriedOut(): Promise<boolean> {
    const last = read()
    if (!last?.body) return false
    const recordIds = await loadRecordIds(last.body)
    const hasNewRecord = Boolean(last.known && recordIds.some((id) => !last.known!.includes(id)))
    if (hasNewRecord) forget()
    return hasNewRecord
  }

  return {
    forget,
    remember(body: Body, known: string[] | null) {
      try {
        setStorage(key, { body, known })
      } catch {
        // If the device is full, the request is sent without being remembered.
      }
    },
    wasCarriedOut,
    /**
     * Call this before a new request is sent. If the reply to the last request was lost, checks whether the service
     * has carried it out. Resolves with true if so, and with false if the new request can be sent.
     *
     * If the check is not possible, the user is asked whether to send the new request. Rejects if the user declines,
     * or if the service cannot be reached.
     */
    wasCarriedOutOrAskUser: async (isWanted: IsWanted) =>
      Boolean(read()?.body && (await findOrConfirmRetry(read()!.known, wasCarriedOut, isWanted))),
  }
}
