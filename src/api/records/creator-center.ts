import type { Id } from './reply'

export interface CreatorOverview {
  username: string
  avatar: string
  level: number
  level_name: string
  /** In all; the two below count within the current level. */
  exp: number
  exp_progress: number
  exp_progress_need: number
  /** Non-zero at the top level. */
  exp_is_max: number
  next_level: number
  next_level_name: string
  points: number
  /** Signed authors have an income. */
  is_signed: boolean
  /** 2 is verified. */
  realname_status: number
  /** Empty without a card. */
  bank_card_last4: string
  /** Amounts in yuan. */
  creator_income: number | string
  creator_income_frozen: number | string
  creator_income_total: number | string
  withdraw_pending: number | string
  min_withdraw: number | string
}

export interface CreatorReward {
  /** Of a level's reward: what it is claimed by. */
  key?: string
  /** "style", "gugu", "points", "exp" or "words"; any other goes by its name. */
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
  /** Rewards that the user has. */
  claimed_keys?: string[]
}

export interface CreatorAchievement {
  id: Id
  name: string
  description?: string
  category?: string
  /** 0 not achieved, 1 to be claimed, 2 claimed. */
  status: number
  progress?: number
  condition_value?: number
  rewards?: CreatorReward[]
}

/** An entry of any of the five histories; each has some of these. */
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
  /** That a payout settles. */
  period?: string
  created_at?: string
}
