import type { Id } from './reply'

export type StorySource = 'world_main' | 'user' | 'co_create'

/** A character who may appear in a story of a world. Ids repeat from source to source. */
export interface StoryCharacter {
  id: Id
  source: StorySource
  name?: string
  /** A code of an occupation, or any text. */
  identity?: string
  portrait_thumb_url?: string
  portrait_url?: string
}

export interface StoryCastMember extends StoryCharacter {
  role_type: 'main' | 'supporting'
}

/** A line of a discussion. */
export interface MeetingEntry {
  speaker: string
  character_id?: Id | null
  /** What is done with it, like a stage direction. */
  action: string
  content: string
  is_user: boolean
}

export interface StoryQuest {
  background?: string
  direction?: string
  emotional_arc?: string
  opening_hook?: string
  key_nodes?: { name?: string; desc?: string }[]
  /** In one text, too. */
  crisis?: string[] | string
}

/** A chapter in the list of its story. */
export interface StoryChapter {
  id: Id
  title?: string
  chapter_no?: number
  audit_status?: string
  status?: string
  is_locked?: boolean | number | string
  has_published_comic?: boolean | number
  /** 0 while nothing is written. */
  actual_word_count?: number
  target_word_count?: number
}

export interface TitleSuggestion {
  title: string
  speaker?: string
  /** Who recommends it, the title in 《》 and why. */
  expression?: string
}
