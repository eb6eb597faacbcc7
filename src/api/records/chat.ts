import type { OcCharacter } from './oc-character'
import type { Id } from './reply'

/** What a chat is about. */
export type MemoryType = 'none' | 'adventure' | 'moment' | 'story'

/** The chat of a user with one character. */
export interface ChatSession {
  id: Id
  /** The memory from which the character speaks. */
  moment_type?: MemoryType | ''
  moment_id?: Id
  /** Empty: the portrait of the character. */
  wallpaper_url?: string
  /** 1: the user has read what a message costs, and wants to hear no more of it. */
  no_deduct_tip?: boolean | number | string
  user_avatar?: string
}

/** How the page of one chat looks. An empty colour is the one that suits its wallpaper. */
export interface ChatUiSettings {
  font_scale: number
  /** In pixels, like all that is blurred here. */
  wallpaper_blur: number
  wallpaper_brightness: number
  /** What holds for both sides has no controls of its own. */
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
  /** 0: the character only speaks, and nothing is told of what it does. */
  dialogue_action: 0 | 1
}

/** The memory as it was when the chat was led there. */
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
  /** Whoever is not the user is the character. */
  role?: string
  type?: 'text' | 'image' | 'system' | 'system_card'
  /** Of a picture its address. */
  content?: string
  extra?: ChatImage | null
  /** Counts where there is none in `extra`. */
  image_url?: string
  created_at?: string | number
  is_greeting?: boolean | number
  input_words?: number
  output_words?: number
}

export interface ChatReply {
  user_message?: ChatMessage
  character_message?: ChatMessage
  suggestions?: string[]
  word_balance?: number | string
}

/** A message that was said once more. */
export interface RephrasedMessage {
  message?: ChatMessage
  /** In place of the message's. */
  content?: string
  word_balance?: number | string
}

/** What comes when a chat is opened. */
export interface ChatOpening {
  session?: ChatSession
  character?: OcCharacter
  snapshot?: MemorySnapshot
  /** The latest ones, the oldest first. */
  messages?: ChatMessage[]
  suggestions?: string[]
  word_balance?: number
  /** The character is still writing its first words. */
  generating?: boolean | number
  user_avatar?: string
}

/** Something that a character remembers. */
export interface MemoryMoment {
  id: Id
  type: MemoryType
  title?: string
  subtitle?: string
  cover?: string
}
