import { getStorage, setStorage } from '@/platform/storage'
import { session } from '../../../session'

const maxSeen = 64
const isId = (id: unknown): id is number => Number.isSafeInteger(id) && Number(id) > 0

/**
 * The part of the storage keys that tells the readers of this device apart: a user id, or `guest`. Empty if the user
 * is signed in but has no valid id; then nothing is stored.
 */
export function readerKey(): string {
  if (!session.token) return 'guest'
  return isId(session.userId) ? String(session.userId) : ''
}

/**
 * Runs `read` with the key of the current reader. Returns an empty text if the device's storage fails, so that the
 * manuscripts still load.
 */
function tryStorage(read: (reader: string) => string): string {
  const reader = readerKey()
  try {
    return reader && read(reader)
  } catch {
    return ''
  }
}

/** Adds `viewedId`, if it is given, to the ids of the seen manuscripts. Returns all these ids, the latest first. */
const updateSeenIds = (viewedId?: number) =>
  tryStorage((reader) => {
    const key = `writing-manuscript-seen:${reader}`
    const stored: unknown = getStorage(key) || []
    if (!Array.isArray(stored)) return ''
    const seenIds = [...new Set([viewedId, ...stored].filter(isId))].slice(0, maxSeen)
    if (viewedId) setStorage(key, seenIds)
    return seenIds.join(',')
  })

/** Returns the ids of the manuscripts that the reader has seen on this device, as a text with commas. */
export const seenManuscriptIds = () => updateSeenIds()

export const storeSeenManuscript = (id: number) => void updateSeenIds(id)

/**
 * The "lead" is the manuscript that came first when recommendations were last loaded. Stores `newId` as its id, if
 * `newId` is given, and returns the stored id.
 */
const updateLeadId = (newId?: number) =>
  tryStorage((reader) => {
    const key = `writing-manuscript-lead:${reader}`
    if (isId(newId)) setStorage(key, newId)
    return String(getStorage(key))
  })

/**
 * Returns the id of the manuscript that came first when recommendations were last loaded. The app sends this id with
 * the next request, so that the service puts another manuscript first.
 */
export const previousLeadId = () => updateLeadId()

export const storeLeadId = (id: number) => void updateLeadId(id)
