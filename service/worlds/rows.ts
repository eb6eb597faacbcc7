import type { StoryQuest } from '../../src/api/records/world-story.ts'
import type { RelationRow } from '../novels/rows.ts'

export interface WorldRow {
  id: number
  user_id: number
  name: string
  description: string
  map_image_cover: string
  /** The map on the world's own page. Lists show the cover instead. */
  map_image_original?: string
  visibility: 'public' | 'private'
  type_name: string
  like_count: number
  heat_score: number
  is_favorite: 0 | 1
}

export interface WorldStoryRow {
  id: number
  user_id: number
  worldview_id: number
  title: string
  description: string
  cover_image: string
  has_published_comic: 0 | 1
  primary_category: string
  secondary_category: string
  /** The intended readers: 1 for men, 2 for women. */
  gender: 1 | 2
  /** 0 if only the author can see the story. */
  privacy_status: 0 | 1
  /** 1 if the story is finished. */
  serial_status: 0 | 1
  chapter_count: number
  like_count: number
  heat: number
  is_favorite: 0 | 1
  main_character_ids: number[]
  supporting_character_ids: number[]
  /** The plan of the story. Readers only see its `background`. */
  objectives: StoryQuest
}

export interface WorldChapterRow {
  id: number
  story_id: number
  title: string
  /** The number of the chapter within its story, beginning with 1. */
  chapter_no: number
  audit_status: '' | 'pending' | 'approved' | 'rejected'
  status: 'draft' | 'published'
  is_locked: 0 | 1
  has_published_comic: boolean
  /** 0 if the chapter has no text yet. */
  actual_word_count: number
  target_word_count: number
}

/** The text of a `WorldChapterRow`. It is created when the chapter is first opened. */
export interface WorldChapterTextRow {
  content_text: string
  outline: string
  /**
   * The progress of the plot, and the changes of relations and memories, that AI has found in the text. JSON text,
   * empty if the chapter was not analysed yet.
   */
  intelligence_json: string
  final_word_cost: number
  updated_at: string
}

/**
 * The credits that are reserved for writing one chapter with AI. The unused ones are refunded when the text is
 * finished.
 */
export interface ChapterRunRow {
  id: number
  chapter_id: number
  reserved: number
  /**
   * Set when AI starts to write the chapter. The reserved credits pay for one text only. So if the app asks for
   * another text with the same credits, the service refuses.
   */
  isBegun?: true
}

/** The role of a character in a world. The character itself is stored as `OcCharacterRow`. */
export interface ResidentRow {
  id: number
  worldview_id: number
  character_id: number
  role_title: string
  /** An introduction by the creator of the world. If it is missing, the app shows the biography of the character. */
  intro?: string
  faction: string
  /** A few adjectives, such as `沉默、念旧`. */
  personality: string
  motivation: string
}

/** A relation between two characters in a story. The `story_id` is 0 if it belongs to the world itself. */
export interface WorldRelationRow extends Omit<RelationRow, 'novel_id'> {
  worldview_id: number
  story_id: number
}

/** A world that is still being created. Only its author can open it. */
export interface WorldDraftRow {
  id: number
  user_id: number
  fields: Record<string, unknown>
  bg_type: string
  continents: ({ id: number; grid?: unknown } & Record<string, unknown>)[]
  rules: Record<string, unknown>[]
  level_system: Record<string, unknown> | null
  /** Empty until a map has been drawn. */
  map_image_original: string
  isPublished?: true
}

export interface MeetingLine {
  speaker: string
  character_id: number | null
  action: string
  content: string
  is_user: boolean
}

/** A meeting in which characters discuss a new story, or the next chapter of an existing story. */
export interface MeetingRow {
  id: number
  user_id: number
  worldview_id: number
  /** The story whose next chapter is discussed. Missing if the characters discuss a new story. */
  story_id?: number
  /**
   * 1 for a new discussion of the characters. If the user lets them continue, the continuation is stored as a
   * separate `MeetingRow` with the next number.
   */
  turn: number
  created_at: string
  payload: Record<string, unknown> & { user_opinion: string }
  /**
   * How many more times the app is told that the discussion is still running. This simulates the time that AI needs.
   */
  polls: number
  /** 1 while the characters' discussion is running, 2 when it has ended, 3 if it has failed. */
  status: 1 | 2 | 3
  error_msg: string
  /**
   * Set when the user has created a story in this world. The service then no longer returns this discussion of the
   * characters as the latest one.
   */
  has_story?: boolean
  result: {
    discussion: MeetingLine[]
    full_discussion: MeetingLine[]
    actual_cost: number
    word_count_remaining: number
  } | null
}
