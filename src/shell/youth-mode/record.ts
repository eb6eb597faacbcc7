import { parseRecord } from '@/api/replies'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '../session'
import type { Days } from './day-count'

const key = 'minor_mode_v1'

/** Youth mode as it is stored on the device, so that it also works without the service. */
export interface MinorModeRecord {
  on?: boolean
  /**
   * Hash of the guardian's password, if it was changed on this device. Empty if only the service can check the
   * password.
   */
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
  /** Until this time, in milliseconds since 1970, the app does not offer to turn youth mode on. */
  promptHideUntil?: number
  /** The id of the account that has turned youth mode on. */
  userId?: string
  days?: Days
}

export function readRecord(): MinorModeRecord | undefined {
  const record = parseRecord(getStorage(key))
  return record && Object.keys(record).length ? record : undefined
}

export function mergeRecord(fields: MinorModeRecord) {
  try {
    setStorage(key, { ...readRecord(), ...fields })
  } catch {
    // If the device is full, the settings apply only until the app is closed.
  }
}

export const removeRecord = () => removeStorage(key)

export const currentUserId = () => String(readUser()?.id || '')

const salt = 'pq_k7_hasty_fern'

/**
 * Returns a hash of a guardian's password. The id of the signed-in user is hashed with it, so that the password is
 * valid for this account only.
 */
export async function passwordDigest(password: string): Promise<string> {
  const [{ sha256 }, { bytesToHex, utf8ToBytes }] = await Promise.all([
    import('@noble/hashes/sha2.js'),
    import('@noble/hashes/utils.js'),
  ])
  return bytesToHex(sha256(utf8ToBytes([salt, currentUserId() || 'guest', password].join('|'))))
}
