/** The traits of a character, as codes such as `healer`. `traitLabel` translates them. */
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

/** A portrait that the user has confirmed. `edit_data` holds the choices from which it was generated. */
export interface PortraitRow {
  id: number
  character_id: number
  url: string
  edit_data: Record<string, unknown>
}

/** A character that a user has created. It belongs to no novel, but can appear in worlds and their stories. */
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
  /** Called `session_id` in requests and in the list of chats. */
  id: number
  user_id: number
  character_id: number
  last_message: string
  last_message_at: string
  is_pinned: 0 | 1
  /**
   * The user can base the chat on a memory of the character: an adventure, a post (`moment`) or a story. This is the
   * type of that memory, or `none`, and `moment_id` is its id.
   */
  moment_type: 'none' | 'adventure' | 'moment' | 'story'
  moment_id: number
  no_deduct_tip: 0 | 1
  /** How many more times the app has to load the messages until the greeting appears; 0 if it is already there. */
  greeting_in: number
  /** If empty, the character's portrait is the wallpaper. */
  wallpaper_url: string
  /** Display settings of the chat page, empty until the user changes one. */
  ui: Record<string, string | number>
}

export interface ChatMessageRow {
  id: number
  chat_id: number
  /** The user's message and the reply to it have the same turn. The greeting has turn 0. */
  turn: number
  role: 'user' | 'character'
  type: 'text' | 'image'
  content: string
  extra: Record<string, string>
  /** Unix time in seconds. */
  created_at: number
  is_greeting: boolean
}

/** A short post in which a character tells about its day. */
export interface MomentRow {
  id: number
  character_id: number
  content: string
  image_url: string
  thumb_url: string
  created_at: string
  like_count: number
  /** The name of the place where the post was written. A tap on it opens `location_link`. */
  location_text?: string
  location_link?: string
}

/** Clothes, hair, make-up or a background for the portrait of a character. */
export interface StyleRow {
  id: number
  part_code: string
  name: string
  era: string
  word_cost: number
  style_type: 'free' | 'paid'
  tags: string
  /** Describes how the item looks, as JSON. */
  style_config: string
}
