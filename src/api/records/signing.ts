import type { Id } from './reply'

export interface SignCenterSettings {
  enabled?: boolean
  not_ready_reason?: string
  test_mode?: boolean
  agreement_title?: string
  agreement_content?: string
}

/** A section of what the service tells authors about a contract. Which fields its items have follows from its key. */
export interface SignModule {
  module_key: string
  title?: string
  subtitle?: string
  items?: unknown
  extra?: { columns?: unknown } | null
}

export interface SignCenter {
  config?: SignCenterSettings
  modules?: SignModule[]
}

export interface SigningEvent {
  title?: string
  remark?: string
  created_at_text?: string
}

export interface SignStatus {
  /**
   * 0 no application in force, 1 admitted, 2 under review, 3 refused, 4 and 5 to be signed, 6 signed, 7 declined, 8
   * expired, 9 withdrawn.
   */
  local_status?: number | string
  /** Only false says no. */
  sign_eligible?: boolean | null
  sign_eligible_reason?: string
  reject_reason?: string
  contract_no?: string
  sign_status_text?: string
  /** At the e-signature service. */
  words_status_text?: string
  sign_end_date?: string
  timeline?: SigningEvent[]
}

export interface SignContract {
  id?: Id
  title?: string
  /** As `local_status`. */
  status?: number | string
  status_text?: string
  contract_no?: string
  created_at_text?: string
  can_view?: boolean | number
  /** It exists at the e-signature service. */
  has_words?: boolean | number
}

/** Whether the author has proved who they are. */
export interface VerifyStatus {
  /** 2 passed, 3 failed, any other not yet. */
  verify_status?: number | string
  verify_status_text?: string
  can_submit?: boolean
  cannot_reason?: string
  realname_name?: string
  id_card_masked?: string
  bank_card_display?: string
  bank_phone_masked?: string
  verified_at?: number | string
  fail_count?: number | string
  locked?: boolean | number
  locked_until?: number | string
  remain_today?: number | string
}
