import { listOrEmpty, numberOrZero } from '@/api/replies'
import type { YouthModeState } from './state'

/** The status of youth mode as the service sends it. Any field may be missing. */
export type MinorModeStatus = Record<string, unknown>

export const isGiven = (value: unknown) => value !== undefined && value !== null

const toText = (value: unknown) => String(value || '')
const numberOr = (usual: number) => (value: unknown) => Number(value) || usual
/** Returns undefined for an empty time, so that the state keeps its previous time. */
const toTime = (value: unknown) => toText(value) || undefined

const readers: Record<string, [keyof YouthModeState, (value: unknown) => unknown]> = {
  on: ['on', Boolean],
  has_password: ['hasPassword', Boolean],
  guardian_set: ['guardianSet', Boolean],
  guardian_phone: ['guardianPhone', toText],
  enabled_at: ['enabledAt', numberOrZero],
  daily_limit: ['dailyLimit', numberOrZero],
  curfew_enabled: ['curfewEnabled', Boolean],
  curfew_start: ['curfewStart', toTime],
  curfew_end: ['curfewEnd', toTime],
  age_band: ['ageBand', numberOr(12)],
  max_fail: ['maxFail', numberOr(5)],
  pwd_min_length: ['pwdMinLength', numberOr(6)],
  prompt_hide_days: ['promptHideDays', numberOr(7)],
}

/**
 * Converts the youth mode status that the service has sent to fields of the state. The used time, and whether the app
 * is blocked, are left out: they also depend on the time that this device has counted.
 */
export function stateFields(status: MinorModeStatus): Partial<YouthModeState> {
  const fields = Object.entries(readers)
    .filter(([name]) => isGiven(status[name]))
    .map(([name, [field, read]]) => [field, read(status[name])])
    .filter(([, value]) => value !== undefined)
  return Object.fromEntries(fields)
}

/** Returns the new state after the service has reported that its database lacks tables or columns for youth mode. */
export const missingDatabaseParts = (status: MinorModeStatus): Partial<YouthModeState> => ({
  structOk: false,
  structHint: toText(status.struct_hint),
  missingTables: listOrEmpty(status.missing_tables),
  missingColumns: listOrEmpty(status.missing_users_columns ?? status.missing_columns),
})
