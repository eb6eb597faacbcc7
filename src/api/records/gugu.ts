import type { Id, ListPage } from './reply'

/** The points (咕咕值) that a user has collected with one character, and how many of them today. */
export interface GuguPoints {
  total: number
  today_total: number
  daily_total_cap: number
  today_chat: number
  today_comic: number
  today_portrait: number
  today_comment: number
  today_share: number
  /** Actions that earn points only once. An action is true if the user has already earned its points. */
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

/**
 * The points that the user has earned with a like, a share or a similar action. The reply to that action contains
 * them.
 */
export interface GuguAward {
  awarded?: boolean | number
  delta?: number
  total?: number
}

/** A page of the list of adventures that a character can be sent on. */
export interface AdventureListPage extends ListPage<GuguPlay> {
  /** The adventures, if the reply does not contain them in `list`. */
  plays?: GuguPlay[]
  categories?: { key?: string; label?: string }[]
  gugu_total?: number | string
  /** The adventure that the user can unlock next, or null if all are unlocked. */
  next_target?: Partial<GuguPlay> | null
}

/** The state of an adventure that the user has started. */
export interface AdventureProgress {
  /** 2 if the adventure is finished, 3 if it has failed. With any other value, it is still running. */
  status?: number | string
  log_id?: Id
  result_image_url?: string
  image_url?: string
  /** 3 if the service writes no story about this adventure. */
  story_status?: number | string
  gugu?: Partial<GuguPoints>
}

/** An entry in the history of 咕咕值: points that were earned or lost. */
export interface GuguLogEntry {
  id: Id
  /**
   * Why the user has earned or lost the points. The service sends the reason in this field or in one of the next two.
   * The first one that is not empty is shown.
   */
  action_text?: string
  title?: string
  reason?: string
  delta?: number | string
  created_at?: string | number
}

/** An adventure (奇遇) on which the user can send a character. */
export interface GuguPlay {
  id: Id
  name?: string
  description?: string
  category?: string
  is_limited?: boolean | number
  is_unlocked?: boolean | number
  /**
   * The price in credits. If it is missing, the dialog that starts the adventure shows `DEFAULT_PLAY_COST`, and
   * the preview in the list shows the price of the first adventure on the page.
   */
  cost_words?: number | string | null
  /** The 咕咕值 that are needed to unlock this adventure. */
  unlock_gugu?: number | string
  progress_target?: number | string | null
  progress_current?: number | string | null
  has_params?: boolean | number
  param_config?: PlayParam[] | string
}

/** A field that the user fills in before sending a character on an adventure, such as the weather. */
export interface PlayParam {
  key: string
  label: string
  type?: 'input' | 'select'
  required?: boolean | number
  default?: string
  placeholder?: string
  /** The maximum length of the text, if `type` is `input`. */
  max?: number
  /** The choices for the user, if `type` is `select`. */
  options?: string[]
}

/** The image that a character has brought back from an adventure. */
export interface GuguPlayResult {
  /** The id of the entry that the service has stored for this adventure. Other records call it `log_id`. */
  id: Id
  task_id?: Id
  result_image_url?: string
  result_thumb_url?: string
  play_name?: string
  cost_words?: number | string
}

/** The story of what happened on an adventure. */
export interface GuguStory {
  log_id?: Id
  story_content?: string
  gugu_delta?: number | string
  is_capped?: boolean | number
  /**
   * 1 if something rare has happened on the adventure. The user can then publish it as a moment (a post of the
   * character).
   */
  is_moment_event?: number | string
  /** Whether the user has published the story as a moment: 0 not decided yet, 1 published, 2 declined. */
  moment_published?: number | string
}
