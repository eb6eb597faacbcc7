import type { Id } from './reply'

/**
 * A daily task that earns credits. The app has a name and an icon for the `task_key`s that it knows, and shows all
 * others as 每日任务.
 */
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
  /** The number of days in a row on which the user has signed in. */
  continuous_days: number
}

export interface SignInReward {
  reward_words?: number | string
  reward_vip_days?: number | string
  continuous_days?: number | string
}

/** A setting of the service for the sign-in rewards. `config_key` names the reward, such as `daily_words`. */
export interface SignInSetting {
  config_key: string
  config_value: unknown
}

export interface SevenDaySignInDay {
  day_index: number
  signed: boolean
  reward_words?: number
  reward_vip_days?: number
}

/** The daily check-in on the page where users buy packages. Users get a reward on each of seven days in a row. */
export interface SignIn7DayStatus {
  today_signed: boolean
  continuous_days: number
  /** The `day_index` of today. If it is 0, the app uses the first day on which the user has not signed in. */
  current_day: number
  days: SevenDaySignInDay[]
}
