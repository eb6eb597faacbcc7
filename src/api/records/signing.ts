import type { Id } from './reply'

export interface SignCenterSettings {
  enabled?: boolean
  not_ready_reason?: string
  test_mode?: boolean
  agreement_title?: string
  agreement_content?: string
}

/** A section of the page that informs authors about contracts. The fields of its items depend on `module_key`. */
export interface SignModule {
  module_key: string
  title?: string
  subtitle?: string
  items?: unknown
  extra?: { columns?: unknown } | null
}

export interface SignCenterConfig {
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
   * How far the author's application has come: 0 no application, 1 accepted, 2 under review, 3 refused, 4 and 5
   * waiting for the signature, 6 signed, 7 declined, 8 expired, 9 withdrawn.
   */
  local_status?: number | string
  /** Whether the author can apply. Only `false` means no: if the value is null or missing, the author can try. */
  sign_eligible?: boolean | null
  sign_eligible_reason?: string
  reject_reason?: string
  contract_no?: string
  sign_status_text?: string
  /** The status of the contract at the e-signature provider, as a text for the user. */
  words_status_text?: string
  sign_end_date?: string
  timeline?: SigningEvent[]
}

export interface SignContract {
  id?: Id
  title?: string
  /** The status of the contract. The numbers mean the same as in `local_status` of `SignStatus`. */
  status?: number | string
  status_text?: string
  contract_no?: string
  created_at_text?: string
  can_view?: boolean | number
  /**
   * Whether the contract exists at the e-signature provider, although the name of the field suggests something else.
   * Only then can the user refresh the status of the contract (同步状态).
   */
  has_words?: boolean | number
}

/** The result of the author's identity check. */
export interface VerifyStatus {
  /** 2 passed, 3 failed. Any other value means that the author has not passed the check yet. */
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
  /** How many more identity checks the author may try today. */
  remain_today?: number | string
}
