import { getStorage, setStorage } from '@/platform/storage'
import { session } from '../../../session'

const maxSeen = 64
const isId = (id: unknown): id is number => Number.isSafeInteger(id) && Number(id) > 0

/**
 * The account for which the seen manuscripts are stored on the device. Empty if the user is signed in but has no
 * valid id; then nothing is stored.
 */
export function writingManuscriptAccount(): string {
  if (!session.token) return 'guest'
  return isId(session.userId) ? String(session.userId) : ''
}

/**
 * Runs `read` for the current account. Returns an empty text if the device's storage fails, so that the manuscripts
 * still load.
 */
function tryStorage(read: (account: string) => string): string {
  const account = writingManuscriptAccount()
  try {
    return account && read(account)
  } catch {
    return ''
  }
}

/** Returns the ids of the seen manuscripts, the latest first. If `viewedId` is given, it is first added to them. */
const updateSeenIds = (viewedId?: number) =>
  tryStorage((account) => {
    const key = `writing-manuscript-seen:${account}`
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
 * Returns the stored id of the manuscript that came first in the recommendations. If `newId` is given, stores `newId`
 * before that.
 */
const updateFirstId = (newId?: number) =>
  tryStorage((account) => {
    const key = `writing-manuscript-lead:${account}`
    if (isId(newId)) setStorage(key, newId)
    return String(getStorage(key))
  })

/**
 * Returns the id of the manuscript that came first in the last recommendations, so that the service can begin with
 * another one now.
 */
export const lastFirstManuscriptId = () => updateFirstId()

export const storeFirstManuscript = (id: number) => void updateFirstId(id)
