import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import type { Unanswered } from './send-once'

/** What the user has sent without an answer, kept on the device: the phone may close the app before one has come. */
export function unansweredOnDevice(kind: string) {
  const key = `${kind}:${readUser()?.id ?? ''}`
  return {
    former: getStorage<Unanswered>(key) || null,
    keep(unanswered: Unanswered | null) {
      try {
        if (unanswered) setStorage(key, unanswered)
        else removeStorage(key)
      } catch {
        // A device without room remembers only until the app closes.
      }
    },
  }
}
