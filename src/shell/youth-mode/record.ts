import { parseRecord } from '@/api/replies'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '../session'
import type { Days } from './day-count'

const key = 'minor_mode_v1'

/** What the device keeps, so that a restriction stands without the service. */
export interface MinorModeRecord {
  on?: boolean
  /** Of a password that was changed on this device; empty when only the service can check it. */
  pwdHash?: string
  guardianSet?: boolean
  guardianPhone?: string
  enabledAt?: number
  dailyLimit?: number
  curfew?: boolean
  ageBand?: number
  todayDate?: string
  todaySeconds?: number
  totalSeconds?: number
  /** In milliseconds since the epoch. */
  promptHideUntil?: number
  /** Whose guardian set the restriction. */
  userId?: string
  days?: Days
}

export function readRecord(): MinorModeRecord | undefined {
  const record = parseRecord(getStorage(key))
  return record && Object.keys(record).length ? record : undefined
}

/** Fields that are not named stay as they are stored. */
export function mergeRecord(fields: MinorModeRecord) {
  try {
    setStorage(key, { ...readRecord(), ...fields })
  } catch {
    // On a full device the restriction lasts as long as the app runs.
  }
}

export const removeRecord = () => removeStorage(key)

export const currentUserId = () => String(readUser()?.id || '')

const salt = 'pq_k7_hasty_fern'

/** Binds a password to the account that is signed in. */
export async function passwordDigest(password: string): Promise<string> {
  const [{ sha256 }, { bytesToHex, utf8ToBytes }] = await Promise.all([
    import('@noble/hashes/sha2.js'),
    import('@noble/hashes/utils.js'),
  ])
  return bytesToHex(sha256(utf8ToBytes([salt, currentUserId() || 'guest', password].join('|'))))
}
