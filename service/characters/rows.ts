/** Somebody of a user's own, who lives outside any novel. */
export interface OcCharacterRow {
  id: number
  user_id: number
  name: string
  gender: 'male' | 'female' | 'other'
  era: string
  age: number
  biography: string
  portrait_url: string
  portrait_thumb_url: string
  publish_type: 'co_create' | 'private'
  race_code: string
  like_count: number
  heat_score: number
  is_favorite: 0 | 1
}

export interface ChatRow {
  /** Goes by the name of `session_id`. */
  id: number
  user_id: number
  character_id: number
  last_message: string
  last_message_at: string
  is_pinned: 0 | 1
}

/** What a character tells of its day. */
export interface MomentRow {
  id: number
  character_id: number
  content: string
  image_url: string
  thumb_url: string
  created_at: string
  like_count: number
}
