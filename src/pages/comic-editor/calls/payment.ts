import { recordOrEmpty } from '@/api/replies'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

interface Note {
  token: string
  at: number
}
type Notes = Record<string, Note | undefined>

const lifetime = 30 * 60_000
const isFresh = (note?: Note) => note !== undefined && Date.now() - note.at < lifetime

/** By user, for a device without room. */
const held = new Map<string, Notes>()

/** What was paid for one order, until the service has taken it: the next try costs nothing, also in another visit. */
export function paymentFor(order: string) {
  const key = `comic_payments:${readUser()?.id ?? ''}`
  const read = (): Notes => held.get(key) ?? recordOrEmpty(getStorage(key))

  function write(note?: Note) {
    const all = Object.entries({ ...read(), [order]: note }).filter(([, note]) => isFresh(note))
    const notes = Object.fromEntries(all)
    try {
      setStorage(key, notes)
      held.delete(key)
    } catch {
      held.set(key, notes)
    }
  }

  return {
    token() {
      const note = read()[order]
      return isFresh(note) ? note!.token : undefined
    },
    keep: (token: string) => write({ token, at: Date.now() }),
    settle: () => write(),
  }
}

export type Payment = ReturnType<typeof paymentFor>
