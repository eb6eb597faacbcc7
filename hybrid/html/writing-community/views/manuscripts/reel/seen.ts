import { getStorage, setStorage } from '@/platform/storage'
import { session } from '../../../session'

const maxSeen = 64
const isId = (id: unknown): id is number => Number.isSafeInteger(id) && Number(id) > 0

/**
 * The part of the storage keys that tells the readers of this device apart: a user id, or `guest`. Empty if the user
 * is signed in but has no valid id; then nothing is stored.
 */
export function writingManuscriptAccount(): string {
  if (!session.token) return 'guest'
  return isId(session.userId) ? String(session.userId) : ''
}

/**
 * Runs `access` with the key of the current reader. Returns an empty text if there is no key or the device's storage
 * fails, so that the manuscripts still load.
 */
function tryStorage<T>(access: (reader: string) => T): T | '' {
  const reader = writingManuscriptAccount()
  try {
    return reader && access(reader)
  } catch {
    return ''
  }
}

const seenKey = (reader: string) => `writing-manuscript-seen:${reader}`
const leadKey = (reader: string) => `writing-manuscript-lead:${reader}`

function readSeenIds(reader: string): number[] {
  const stored: unknown = getStorage(seenKey(reader))
  return Array.isArray(stored) ? stored.filter(isId) : []
}

/** Returns the ids of the manuscripts that the reader has seen on this device, the latest first, as a text with commas. */
export const writingManuscriptHistory = () => tryStorage((reader) => readSeenIds(reader).join(','))

export const storeSeenManuscript = (id: number) =>
  tryStorage((reader) => {
    const seenIds = new Set([id, ...readSeenIds(reader)].filter(isId))
    setStorage(seenKey(reader), [...seenIds].slice(0, maxSeen))
  })

/**
 * Returns the id of the "lead", the manuscript that came first when recommendations were last loaded. The app sends
 * this id with the next request, so that the service puts another manuscript first.
 */
export const writingManuscriptLead = () => tryStorage((reader) => String(getStorage(leadKey(reader))))

export const storeLeadId = (id: number) => tryStorage((reader) => isId(id) && setStorage(leadKey(reader), id))
