import type { Id } from './reply'

/** The service names a number of them; any other is a task like any other. */
export interface SignInTask {
  id: Id
  task_key: string
  reward_words: number | string
  current_count: number | string
  target_count: number | string
  is_completed: number | boolean
  is_reward_claimed: number | boolean
}

export interface SignInStatus {
  today_signed: boolean
  total_days: number
  /** In a row. */
  continuous_days: number
}

export interface SignInReward {
  reward_words?: number | string
  reward_vip_days?: number | string
  continuous_days?: number | string
}

/** One of the rewards, as the service has set it. */
export interface SignInSetting {
  config_key: string
  config_value: unknown
}

export interface CheckInDay {
  day_index: number
  signed: boolean
  reward_words?: number
  reward_vip_days?: number
}

/** A week of signing in, which brings more from day to day. */
export interface CheckInState {
  today_signed: boolean
  continuous_days: number
  /** Its `day_index`; 0 leaves it to the first day that is not signed. */
  current_day: number
  days: CheckInDay[]
}
