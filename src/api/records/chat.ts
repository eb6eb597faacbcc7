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
  created_at?: string | number
  is_greeting?: boolean | number
  input_words?: number
  output_words?: number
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
