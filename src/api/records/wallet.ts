import type { Id } from './reply'

/** A bank card to which the user can withdraw money. */
export interface BankCard {
  id: Id
  bank_name?: string
  /** The part of the card number that the service shows. */
  card_number?: string
  card_holder?: string
  is_default?: boolean | number
}

/**
 * A withdrawal as the user has entered it. The app first sends it to ask whether the user's identity has to be
 * verified, and then to withdraw the money.
 */
export interface WithdrawalRequest {
  /** The amount exactly as the user has typed it. */
  amount: string
  bank_card_id: Id
}

export interface WithdrawalRecord {
  id: Id
  /** The withdrawn amount in yuan. */
  amount?: number | string
  /** 0 under review, 1 being transferred, 2 paid out, 3 refused. */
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
  /** The amount that was paid, in yuan. `original_amount` is the price before the discount of the coupon. */
  amount?: number | string
  original_amount?: number | string
  discount_amount?: number | string
  coupon_id?: Id
  coupon_title?: string
  order_no?: string
  /** 0 not paid yet, 1 paid. Any other value means that the payment has failed. */
  status?: number | string
}

export interface WordLogEntry {
  id: Id
  /** What the credits were spent on, or where they came from. */
  consume_name?: string
  created_at?: string
  delta?: number | string
  balance_before?: number | string
  balance_after?: number | string
  remark?: string
}

/**
 * An entry in the history of the user's 啾币 (coins for gifts). Some coins are frozen, for example while they are
 * offered as a bounty. They are counted separately from the available coins.
 */
export interface ChirpLedgerEntry {
  id: Id
  description?: string
  created_at?: string
  available_delta?: number | string
  available_after?: number | string
  frozen_delta?: number | string
  /**
   * The amount before the platform has taken its fee. `fee` is the fee itself, and `fee_bps` its rate in hundredths
   * of a percent.
   */
  gross?: number | string
  fee?: number | string
  fee_bps?: number | string | null
}
