import type { Id } from './reply'

/** What a user has collected with one character (咕咕值), and what that may still bring today. */
export interface GuguPoints {
  total: number
  today_total: number
  daily_total_cap: number
  today_chat: number
  today_comic: number
  today_portrait: number
  today_comment: number
  today_share: number
  /** What brings points once only, and has. */
  first: { like: boolean; favorite: boolean; comment: boolean; share: boolean }
  tasks: GuguTask[]
}

export interface GuguTask {
  title?: string
  name?: string
  progress?: number
  target?: number
  reward?: number
  completed?: boolean | number
}

/** Comes with the reply to whatever may bring points. */
export interface GuguAward {
  awarded?: boolean | number
  delta?: number
  total?: number
}

/** An adventure that a character can be sent on. */
export interface GuguPlay {
  id: Id
  name?: string
  description?: string
  category?: string
  is_limited?: boolean | number
  is_unlocked?: boolean | number
  /** In words; `DEFAULT_PLAY_COST` without it. */
  cost_words?: number | string | null
  /** The points that open it. */
  unlock_gugu?: number | string
  progress_target?: number | string | null
  progress_current?: number | string | null
  has_params?: boolean | number
  param_config?: unknown
}
