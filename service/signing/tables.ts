/*
 * Creates the signing data: user 1 has already signed, user 2 may not apply yet, and other rows
 * appear when first asked for.
 */
import type { IdentityRow, SigningRow } from './rows.ts'
import { seedSignCenter } from './seed/sign-center.ts'

export const signingTables = () => ({
  signCenter: seedSignCenter(),
  /** Keys of `signings` and `identities` are user ids. */
  signings: {
    1: { local_status: 6, sign_eligible: true, reject_reason: '' },
    2: { local_status: 0, sign_eligible: false, reject_reason: '' },
  } as Record<string, SigningRow>,
  identities: {} as Record<string, IdentityRow>,
})
