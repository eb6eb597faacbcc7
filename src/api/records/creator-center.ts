import type { Id } from './reply'

export interface CreatorOverview {
  username: string
  avatar: string
  level: number
  level_name: string
  /** All experience points of the creator. The next two fields only count those within the current level. */
  exp: number
  exp_progress: number
  exp_progress_need: number
  /** 1 if the creator has reached the highest level. */
  exp_is_max: number
  next_level: number
  next_level_name: string
  points: number
  /** Whether the creator has signed a contract. Only signed creators earn money. */
  is_signed: boolean
  /** 2 if the creator's identity has been verified. Without that, no money can be withdrawn. */
  realname_status: number
  /** The last four digits of the bank card, or an empty text if there is no card. */
  bank_card_last4: string
  /** The income that can be withdrawn. All amounts from here on are in yuan. */
  creator_income: number | string
  creator_income_frozen: number | string
  creator_income_total: number | string
  withdraw_pending: number | string
  min_withdraw: number | string
}

export interface CreatorReward {
  /** Identifies the reward of a level when the user claims it. Other rewards have no key. */
  key?: string
  /**
   * "style" (clothes or make-up), "gugu" (an adventure), "points", "exp" (experience) or "words" (credits). For any
   * other type, the app shows the `name` of the reward.
   */
  type: string
  value?: number | null
  amount?: number | null
  count?: number | null
  name?: string
}

export interface CreatorLevel {
  level: number
  level_name: string
  min_exp: number
  rewards?: CreatorReward[]
  claimed_keys?: string[]
}

export interface CreatorAchievement {
  id: Id
  name: string
  description?: string
  category?: string
  /** 0 not achieved yet, 1 achieved with rewards to claim, 2 rewards claimed. */
  status: number
  progress?: number
  condition_value?: number
  rewards?: CreatorReward[]
}

/**
 * An entry in one of the creator's histories: levels, experience, points, income or withdrawals. Each history uses
 * only some of the fields.
 */
export interface CreatorRecord {
  change_name?: string
  change_type?: string
  remark?: string
  delta?: number | string
  change_value?: number | string
  amount?: number | string
  level_before?: number
  level_after?: number
  level_name?: string
  status_text?: string
  /** The period that a payout covers, such as 2026年11月. */
  period?: string
  created_at?: string
}
