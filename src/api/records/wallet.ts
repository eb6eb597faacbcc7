import type { Id } from './reply'

/** Money goes out to it. */
export interface BankCard {
  id: Id
  bank_name?: string
  /** As far as the service shows it. */
  card_number?: string
  card_holder?: string
  is_default?: boolean | number
}

/** What is to be paid out, and where to. */
export interface WithdrawalRequest {
  /** As it was typed. */
  amount: string
  bank_card_id: Id
}

export interface WithdrawalRecord {
  id: Id
  /** Yuan. */
  amount?: number | string
  /** 0 under review, 1 on its way, 2 paid out, 3 refused. */
  status?: number | string
  status_text?: string
  bank_name?: string
  card_number?: string
  withdraw_no?: string
  remark?: string
  created_at?: string
}

export interface PurchaseRecord {
  id: Id
  package_display_name?: string
  package_name?: string
  pay_time?: string
  created_at?: string
  /** What was paid, what it cost before and what the coupon took off, in yuan. */
  amount?: number | string
  original_amount?: number | string
  discount_amount?: number | string
  coupon_id?: Id
  coupon_title?: string
  order_no?: string
  /** 1 paid, 0 not yet, anything else failed. */
  status?: number | string
}

/** A change of the word balance. */
export interface CreditLogEntry {
  id: Id
  /** What the words went to or came from. */
  consume_name?: string
  created_at?: string
  delta?: number | string
  balance_before?: number | string
  balance_after?: number | string
  remark?: string
}

/** A change of the 啾币 balance: of what can be spent, of what is held back, or of both. */
export interface ChirpLedgerEntry {
  id: Id
  description?: string
  created_at?: string
  available_delta?: number | string
  available_after?: number | string
  frozen_delta?: number | string
  /** With a fee: the amount before it, the fee, and its rate in hundredths of a percent. */
  gross?: number | string
  fee?: number | string
  fee_bps?: number | string | null
}
