import type { IsWanted } from '@/api/quote'
import { findOrConfirmRetry } from '@/composables/find-or-confirm-retry'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

interface PendingRequest<Body> {
  body: Body
  /**
   * The ids of the records, such as orders, that existed before the request. If a record with another id appears, the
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
   * Looks for a new record, such as an order, which shows that the service has carried out the stored request.
   * Rejects if the records cannot be loaded.
   */
  async function wasCarriedOut(): Promise<boolean> {
    const last = read()
    if (!last?.body) return false
    const recordIds = await loadRecordIds(last.body)
    return Boolean(last.known && recordIds.some((id) => !last.known!.includes(id)))
  }

  return {
    /** Call this if the service has refused the last request, or when the user is told that it was carried out. */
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
     * Call this before a new request is sent, in case the reply to the last one was lost. Resolves with true if the
     * service has carried out the last request, and with false if the new one can be sent.
     *
     * If the service replies, but the app still cannot tell whether the last request was carried out, the user is
     * asked whether to send the new one. Rejects if the user declines, or if there is no connection to the service.
     */
    checkLastRequest: async (isWanted: IsWanted) =>
      Boolean(read()?.body && (await findOrConfirmRetry(read()!.known, wasCarriedOut, isWanted))),
  }
}
