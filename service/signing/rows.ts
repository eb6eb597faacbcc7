export interface SigningRow {
  /**
   * The state of the author's application for a contract: 0 none, 1 accepted (identity not verified yet), 2 under
   * review, 3 rejected, 4 and 5 waiting for the signature, 6 signed, 7 declined, 8 expired, 9 withdrawn.
   */
  local_status: number
  /** False as long as none of the author's comics has passed its review. */
  sign_eligible: boolean
  reject_reason: string
  /** How many status requests have arrived since the author opened the signing page. */
  polls?: number
}

/** The attempts of an author to verify their identity. */
export interface IdentityRow {
  fail_count: number
  /** After too many failed attempts, the user has to wait until this time, in seconds since 1970. Otherwise 0. */
  locked_until: number
  passed?: { name: string; idCard: string; bankCard: string; phone: string; at: number }
}
