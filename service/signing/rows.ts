export interface SigningRow {
  /** 0 none, 1 admitted, 2 under review, 3 refused, 4 and 5 to be signed, 6 signed, 7 declined, 8 expired, 9 withdrawn. */
  local_status: number
  /** False: has no comic that has passed its review. */
  sign_eligible: boolean
  reject_reason: string
  /** How often the service was asked since the signing page was opened. */
  looks?: number
}

/** A check of who the author is. */
export interface IdentityRow {
  fail_count: number
  /** Epoch seconds; 0 while nothing is locked. */
  locked_until: number
  passed?: { name: string; idCard: string; bankCard: string; phone: string; at: number }
}
