/** What has changed the 咕咕值 of a user with a character. */
export interface GuguLogRow {
  id: number
  user_id: number
  character_id: number
  kind: string
  action_text: string
  delta: number
  created_at: string
}

/** An adventure on offer, for every character. */
export interface PlayRow {
  id: number
  name: string
  description: string
  category: string
  is_limited: 0 | 1
  cost_words: number
  unlock_gugu: number
  has_params: 0 | 1
  param_config: object[]
}

/** One that a character was sent on; its id is that of its log. */
export interface AdventureRow {
  id: number
  /** 0: it was there from the beginning. */
  user_id: number
  character_id: number
  play_id: number
  title: string
  story: string
  /** Empty where only words are left of it. */
  image_url: string
  thumb_url: string
  cost_words: number
  client_token: string
  /** Looks that still find it running. */
  polls: number
  state: 'running' | 'done' | 'failed'
  gugu_delta: number
  is_moment_event: 0 | 1
  moment_published: 0 | 1
  created_at: string
}
