import type { OcCharacter } from './oc-character'
import type { Id } from './reply'

/**
 * A chat can be based on something that the character remembers, such as an adventure. This is the kind of that
 * memory, or `none`.
 */
export type MemoryType = 'none' | 'adventure' | 'moment' | 'story'

/** The chat of a user with one character. */
export interface ChatSession {
  id: Id
  /**
   * The kind of memory on which the chat is based, such as an adventure of the character. `moment_id` is the id of
   * that memory, whatever its kind.
   */
  moment_type?: MemoryType | ''
  moment_id?: Id
  /** The address of the wallpaper. If it is empty, the character's portrait is shown. */
  wallpaper_url?: string
  /** 1 if the user has ticked 不再提示. The app then no longer asks the user to agree to the cost of each message. */
  no_deduct_tip?: boolean | number | string
  user_avatar?: string
}

/**
 * The user's settings for the look of one chat. If a colour is empty, the app chooses one that suits the wallpaper.
 */
export interface ChatUiSettings {
  font_scale: number
  /** The strength of the blur in pixels. The other blur settings are in pixels, too. */
  wallpaper_blur: number
  wallpaper_brightness: number
  /**
   * The colour of all speech bubbles in the chat. If `bubble_color_user` or `bubble_color_char` is set, that side of
   * the chat uses its own colour instead. The next three fields work in the same way.
   */
  bubble_color: string
  bubble_blur: number
  bubble_brightness: number
  font_color: string
  bubble_color_user: string
  bubble_blur_user: number
  bubble_brightness_user: number
  font_color_user: string
  bubble_color_char: string
  bubble_blur_char: number
  bubble_brightness_char: number
  font_color_char: string
  /** 1 if the character's replies also describe its actions. 0 if they only contain speech. */
  dialogue_action: 0 | 1
}

/**
 * The memory on which a chat is based (such as an adventure of the character), as it was when the user selected it.
 */
export interface MemorySnapshot {
  moment_title?: string
}

export interface ChatImage {
  image_url?: string
  thumb_url?: string
  caption?: string
}

export interface ChatMessage {
  id: Id
  /** `user` for messages of the user. Any other value stands for the character. */
  role?: string
  type?: 'text' | 'image' | 'system' | 'system_card'
  /** The text of the message. An image has its address here if `extra` and `image_url` contain none. */
  content?: string
  extra?: ChatImage | null
  /** The address of the image, if `extra` does not contain one. */
  image_url?: string
  created_at?: string | number
  is_greeting?: boolean | number
  /** The app uses neither this field nor the next one. */
  input_words?: number
  output_words?: number
}

export interface ChatReply {
  user_message?: ChatMessage
  character_message?: ChatMessage
  suggestions?: string[]
  word_balance?: number | string
}

/** The reply after the user has asked for another version of a character's message. */
export interface RephrasedMessage {
  message?: ChatMessage
  /** The new text, if the reply contains no `message`. */
  content?: string
  word_balance?: number | string
}

/** The reply when the user opens a chat. The service creates the chat if there is none yet. */
export interface ChatOpening {
  session?: ChatSession
  character?: OcCharacter
  snapshot?: MemorySnapshot
  /** The latest messages of the chat, the oldest first. */
  messages?: ChatMessage[]
  suggestions?: string[]
  word_balance?: number
  /** Whether the service is still writing the character's greeting. */
  generating?: boolean | number
  user_avatar?: string
}

/**
 * Something that a character remembers: an adventure, a story, or a post that the character has published (`moment`).
 * The user can base a chat on it.
 */
export interface MemoryMoment {
  id: Id
  type: MemoryType
  title?: string
  subtitle?: string
  cover?: string
}
