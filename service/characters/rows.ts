/** What somebody is like, in codes. */
export interface Traits {
  occupation: string
  family_bg: string
  wealth: string
  alignment: string
  social: string
  intellect: string
  motivation: string
  belief: string
  childhood: string
  relationship: string
}

/** A portrait that was confirmed, and what it was painted from. */
export interface PortraitRow {
  id: number
  character_id: number
  url: string
  edit_data: Record<string, unknown>
}

/** Somebody of a user's own, who lives outside any novel. */
export interface OcCharacterRow extends Traits {
  id: number
  user_id: number
  name: string
  gender: 'male' | 'female' | 'unknown'
  era: string
  age: number
  biography: string
  personality: string
  mental_state: string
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
  /** The memory from which the character speaks. */
  moment_type: 'none' | 'adventure' | 'moment' | 'story'
  moment_id: number
  no_deduct_tip: 0 | 1
  /** Looks until its first words are there; 0: they are. */
  greeting_in: number
  /** Empty: the portrait. */
  wallpaper_url: string
  /** How its page looks; empty until somebody changes it. */
  ui: Record<string, string | number>
}

export interface ChatMessageRow {
  id: number
  chat_id: number
  /** Question and reply share one; 0 is the greeting. */
  turn: number
  role: 'user' | 'character'
  type: 'text' | 'image'
  content: string
  extra: Record<string, string>
  /** In seconds. */
  created_at: number
  is_greeting: boolean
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
  /** Where it was, and what leads there. */
  location_text?: string
  location_link?: string
}

/** Something that a character may wear. */
export interface StyleRow {
  id: number
  part_code: string
  name: string
  era: string
  word_cost: number
  style_type: 'free' | 'paid'
  tags: string
  /** As JSON. */
  style_config: string
}
