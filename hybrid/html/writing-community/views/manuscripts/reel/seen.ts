import { getStorage, setStorage } from '@/platform/storage'
import { session } from '../../../session'

const mostKept = 64
const isId = (id: unknown): id is number => Number.isSafeInteger(id) && Number(id) > 0

/** Whose history it is; empty for somebody who is signed in without being known. */
export function writingManuscriptAccount(): string {
  if (!session.token) return 'guest'
  return isId(session.userId) ? String(session.userId) : ''
}

/** A device without storage remembers nothing, and the reel goes on. */
function onDevice(read: (account: string) => string): string {
  const account = writingManuscriptAccount()
  try {
    return account && read(account)
  } catch {
    return ''
  }
}

/** The manuscripts that somebody has seen on this device, the last one first; `viewed` becomes the first. */
export const writingManuscriptHistory = (viewed?: number) =>
  onDevice((account) => {
    const key = `writing-manuscript-seen:${account}`
    const stored: unknown = getStorage(key) || []
    if (!Array.isArray(stored)) return ''
    const seen = [...new Set([viewed, ...stored].filter(isId))].slice(0, mostKept)
    if (viewed) setStorage(key, seen)
    return seen.join(',')
  })

/** The first card of the last reel that was made for somebody: the next one begins with another. */
export const writingManuscriptLead = (value?: number) =>
  onDevice((account) => {
    const key = `writing-manuscript-lead:${account}`
    if (isId(value)) setStorage(key, value)
    return String(getStorage(key))
  })
