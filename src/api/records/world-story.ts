import type { Id } from './reply'

export type CharacterSource = 'world_main' | 'user' | 'co_create'

/**
 * A character who can appear in a story of a world. Compare `source` as well as `id`: characters from different
 * sources can have the same id.
 */
export interface StoryCharacter {
  id: Id
  source: CharacterSource
  name?: string
  /** The character's occupation: a code or a text. */
  identity?: string
  portrait_thumb_url?: string
  portrait_url?: string
}

export interface StoryCastMember extends StoryCharacter {
  role_type: 'main' | 'supporting'
}

/** A line in a discussion between characters. */
export interface MeetingEntry {
  speaker: string
  character_id?: Id | null
  /** What the speaker does while saying this line, like a stage direction. */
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
  /** The crises of the story, as a list or as a single text. */
  crisis?: string[] | string
}

/** A chapter in its story's list of chapters, without its text. */
export interface StoryChapter {
  id: Id
  title?: string
  chapter_no?: number
  audit_status?: string
  status?: string
  is_locked?: boolean | number | string
  has_published_comic?: boolean | number
  /** The length of the chapter's text, or 0 if nothing is written yet. */
  actual_word_count?: number
  target_word_count?: number
}

/** The plan of a chapter. If `background` is empty, the service has not written a plan. */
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
  /** The character who recommends the title. */
  speaker?: string
  /** The recommendation as a sentence, such as 【林】推荐使用《长夜》，因为它应景. */
  expression?: string
}

/** The titles that AI suggests. An entry can be a record, or a text with only the title. */
export interface SuggestedTitles {
  names?: (string | (Partial<TitleSuggestion> & { name?: string }))[]
  /** The user's balance of credits after the request. */
  remaining?: number
}

export interface CastMember {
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

/**
 * A change in the relationship between two characters. `type` is "new" for a new relationship and "remove" for one
 * that has ended. Any other value means that the relationship has changed.
 */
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
  /** "key" for an important memory. With any other value, it is an ordinary one. */
  memory_type?: string
  content?: string
}

/** What AI has found in the text of a chapter, such as goals that the characters have reached. */
export interface WorldChapterIntel {
  timeline_development?: string
  objective_completion?: ChapterObjective[]
  relationship_changes?: RelationChange[]
  character_new_memories?: CharacterMemory[]
}

/**
 * A chapter as its own page shows it. Some fields have two names, such as `title` and `chapter_title`. The first one
 * that is set is used.
 */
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
  appearing_characters?: CastMember[]
  /** The credits that the text has cost. */
  final_word_cost?: number
  actual_word_count?: number
  word_count?: number
  /**
   * What AI has found in the chapter's text, such as new relationships between characters: a record, or its JSON
   * text.
   */
  intelligence_json?: string | WorldChapterIntel | null
  has_generation_history?: boolean | number
  is_locked?: boolean | number
  audit_status?: string
  updated_at?: number | string
}

/** A story in which a character appears, as an entry in the character's list of stories. */
export interface CharacterStory {
  id: Id
  title?: string
  cover_image?: string
  heat?: number | string
  latest_chapter_no?: number
  latest_chapter_title?: string
  description?: string
  /** Some of the people who appear in the story. `character_count` is the number of all of them. */
  characters?: { id: Id; name?: string; avatar?: string }[]
  character_count?: number
  primary_category?: string
  secondary_category?: string
  is_unpublished?: boolean | number
  /** The role of the character in this story, as a text such as 主角. */
  role_type_label?: string
  role_type?: string
}
