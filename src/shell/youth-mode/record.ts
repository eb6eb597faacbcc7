import { parseRecord } from '@/api/replies'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { readUser } from '../session'
import type { UsedTimeByDate } from './used-time'

const key = 'minor_mode_v1'

/** Youth mode as it is stored on the device, so that it also works without the service. */
export interface MinorModeRecord {
  on?: boolean
  /**
   * Hash of the guardian's password, with which the device can check the password itself. Empty if only the service
   * can check it.
   */
  pwdHash?: string
  /** Whether a guardian's phone number is bound to the account. */
  guardianSet?: boolean
  guardianPhone?: string
  enabledAt?: number
  /** Minutes for which the app may be used each day; 0 means no limit. */
  dailyLimit?: number
  curfew?: boolean
  /** The age for which content has to be suitable, such as 12. */
  ageBand?: number
  todayDate?: string
  /** The seconds for which the app was used on `todayDate`. */
  todaySeconds?: number
  /** The seconds for which the app was used on all days together. */
  totalSeconds?: number
  /** Until this time, in milliseconds since 1970, the app does not offer to turn youth mode on. */
  promptHideUntil?: number
  /** The id of the account that has turned youth mode on. */
  userId?: string
  days?: UsedTimeByDate
}

export function readModeRecord(): MinorModeRecord | undefined {
  const record = parseRecord(getStorage(key))
  return record && Object.keys(record).length ? record : undefined
}

export function mergeModeRecord(fields: MinorModeRecord) {
  try {
    setStorage(key, { ...readModeRecord(), ...fields })
  } catch {
    // If the device is full, the settings apply only until the app is closed.
  }
}

export const removeModeRecord = () => removeStorage(key)

export const currentUserId = () => String(readUser()?.id || '')

const salt = 'pq_k7_hasty_fern'

/**
 * Returns a hash of a guardian's password. The id of the signed-in user is hashed with it, so that the password is
 * valid for this account only.
 */
export async function passwordDigest(password: string): Promise<string> {
  const { sha256Hex } = await import('../digest')
  return sha256Hex([salt, currentUserId() || 'guest', password].join('|'))
}
