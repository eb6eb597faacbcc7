import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import type { PendingCreation } from './send-once'

/**
 * Returns options for `createOnceSender`, which creates something, such as a novel, only once. With these options, a
 * request without a reply is stored on the device. If the user tries again after a restart of the app, the app first
 * checks whether the novel exists already.
 */
export function pendingOnDevice(kind: string) {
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
