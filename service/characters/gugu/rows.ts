/** One change of a user's 咕咕值 (points that the user collects with a character). */
export interface GuguLogRow {
  id: number
  user_id: number
  character_id: number
  kind: string
  action_text: string
  delta: number
  created_at: string
}

/**
 * A template for adventures (stories that AI writes about a character). The user chooses one to start an adventure.
 */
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

/** An adventure: a story that AI writes about a character. The service's replies call its id `log_id`. */
export interface AdventureRow {
  id: number
  /** 0 for adventures of the seed data. */
  user_id: number
  character_id: number
  play_id: number
  title: string
  story: string
  /** Empty if the adventure consists of text only. */
  image_url: string
  thumb_url: string
  cost_words: number
  client_token: string
  /** How many more status requests are answered with "still running". This simulates the time that AI needs. */
  polls: number
  state: 'running' | 'done' | 'failed'
  gugu_delta: number
  is_moment_event: 0 | 1
  moment_published: 0 | 1
  created_at: string
}
