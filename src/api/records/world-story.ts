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

/** What a chapter is going to be about. Without a background there is none. */
export interface ChapterQuest {
  background?: string
  direction?: string
  emotional_arc?: string
  opening_hook?: string
  key_nodes?: (string | { name?: string; description?: string; desc?: string })[]
  crisis_points?: unknown
}

export interface TitleSuggestion {
  title: string
  speaker?: string
  /** Who recommends it, the title in 《》 and why. */
  expression?: string
}

/** Some come as mere texts. */
export interface SuggestedTitles {
  names?: (string | (Partial<TitleSuggestion> & { name?: string }))[]
  /** The balance. */
  remaining?: number
}

/** Who appears in a chapter. */
export interface ChapterCharacter {
  character_id: Id
  name?: string
  occupation?: string
  portrait_url?: string
  portrait_thumb_url?: string
}

export interface ChapterObjective {
  objective: string
  description?: string
  completed?: boolean | number
}

/** Between two characters; `type` is "new", "remove" or anything else for a change. */
export interface RelationChange {
  type?: string
  from_character_id?: Id
  from_name?: string
  from_portrait_url?: string
  from_portrait_thumb_url?: string
  to_character_id?: Id
  to_name?: string
  to_portrait_url?: string
  to_portrait_thumb_url?: string
  relationship?: string
  relation?: string
  description?: string
}

export interface CharacterMemory {
  character_id?: Id
  name?: string
  portrait_url?: string
  portrait_thumb_url?: string
  /** "key", or anything else for an ordinary one. */
  memory_type?: string
  content?: string
}

/** What the service has read out of a chapter. */
export interface WorldChapterIntel {
  timeline_development?: string
  objective_completion?: ChapterObjective[]
  relationship_changes?: RelationChange[]
  character_new_memories?: CharacterMemory[]
}

/** A chapter on its own page. Some fields have two names: the first that is there counts. */
export interface WorldChapter {
  id?: Id
  story_id?: Id
  chapter_no?: number
  chapter_num?: number
  title?: string
  chapter_title?: string
  content_text?: string
  content?: string
  outline?: string
  chapter_outline?: string
  target_word_count?: number
  max_words?: number
  appearing_characters?: ChapterCharacter[]
  /** Words charged for the text. */
  final_word_cost?: number
  actual_word_count?: number
  word_count?: number
  /** JSON text or a record. */
  intelligence_json?: string | WorldChapterIntel | null
  has_generation_history?: boolean | number
  is_locked?: boolean | number
  audit_status?: string
  updated_at?: number | string
}

/** A story in the list of a character who takes part in it. */
export interface CharacterStory {
  id: Id
  title?: string
  cover_image?: string
  heat?: number | string
  latest_chapter_no?: number
  latest_chapter_title?: string
  description?: string
  /** The first few, of so many. */
  characters?: { id: Id; name?: string; avatar?: string }[]
  character_count?: number
  primary_category?: string
  secondary_category?: string
  is_unpublished?: boolean | number
  /** Of the character. */
  role_type_label?: string
  role_type?: string
}
