import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import type { PendingCreation } from './send-once'

/**
 * Stores the pending request of a `createOnceSender` on the device, so that it is not sent twice if the phone closes the app
 * before the reply arrives.
 */
export function pendingStoreOptions(kind: string) {
  const key = `${kind}:${readUser()?.id ?? ''}`
  return {
    pending: getStorage<PendingCreation>(key) || null,
    storePending(pending: PendingCreation | null) {
      try {
        if (pending) setStorage(key, pending)
        else removeStorage(key)
      } catch {
        // If the device is full, the request is remembered until the app closes.
      }
    },
  }
}
