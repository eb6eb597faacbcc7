import type { Id, ListPage } from './reply'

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

/** Adventures on which a character can be sent. */
export interface PlayPage extends ListPage<GuguPlay> {
  /** In place of `list`. */
  plays?: GuguPlay[]
  categories?: { key?: string; label?: string }[]
  gugu_total?: number | string
  /** What opens next; null once there is nothing left. */
  next_target?: Partial<GuguPlay> | null
}

/** An adventure that is under way. */
export interface PlayTask {
  /** 2 done, 3 failed. */
  status?: number | string
  log_id?: Id
  result_image_url?: string
  image_url?: string
  /** 3: there is no story to it. */
  story_status?: number | string
  gugu?: Partial<GuguPoints>
}

/** What has brought points, or taken some. */
export interface GuguLogEntry {
  id: Id
  /** The first filled one counts. */
  action_text?: string
  title?: string
  reason?: string
  delta?: number | string
  created_at?: string | number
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
  param_config?: PlayParam[] | string
}

/** What the user may wish for an adventure. */
export interface PlayParam {
  key: string
  label: string
  type?: 'input' | 'select'
  required?: boolean | number
  default?: string
  placeholder?: string
  /** Characters of an input. */
  max?: number
  /** Of a select. */
  options?: string[]
}

/** An adventure that a character is back from. */
export interface GuguPlayResult {
  /** Of its log. */
  id: Id
  task_id?: Id
  result_image_url?: string
  result_thumb_url?: string
  play_name?: string
  cost_words?: number | string
}

/** What has happened there. */
export interface GuguStory {
  log_id?: Id
  story_content?: string
  gugu_delta?: number | string
  is_capped?: boolean | number
  /** It is rare enough to be told as a moment. */
  is_moment_event?: number | string
  /** 0 not yet, 1 told, 2 not wanted. */
  moment_published?: number | string
}
