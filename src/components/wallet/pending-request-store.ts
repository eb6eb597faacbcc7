import type { StillWanted } from '@/api/quote'
import { findOrConfirmRetry } from '@/composables/find-or-confirm-retry'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'

interface Undecided<Body> {
  body: Body
  /** Null when nobody could look. */
  known: string[] | null
}

/**
 * The last request that moved money or points and got no answer. It is remembered on the device with the records that
 * were there before it: a new one tells that it was carried out. `trace` resolves with what such a request leaves.
 */
export function pendingRequestStore<Body>(key: string, trace: (body: Body) => Promise<string[]>) {
  const forget = () => removeStorage(key)
  const read = () => getStorage<Undecided<Body>>(key) || undefined

  /** Whether it was carried out; rejects when that cannot be told. */
  async function wasCarriedOut(): Promise<boolean> {
    const last = read()
    if (!last?.body) return false
    const records = await trace(last.body)
    const wasCarriedOut = Boolean(last.known && records.some((record) => !last.known!.includes(record)))
    if (wasCarriedOut) forget()
    return wasCarriedOut
  }

  return {
    forget,
    remember(body: Body, known: string[] | null) {
      try {
        setStorage(key, { body, known })
      } catch {
        // A full device forgets it. That is no reason to keep somebody's money back.
      }
    },
    isFound: wasCarriedOut,
    /** The same before another one is sent, where its user decides what nobody can tell: see `findOrConfirmRetry`. */
    findOrConfirmRetry: async (isWanted: StillWanted) =>
      Boolean(read()?.body && (await findOrConfirmRetry(read()!.known, wasCarriedOut, isWanted))),
  }
}
