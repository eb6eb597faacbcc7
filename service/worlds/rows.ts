import type { StoryQuest } from '../../src/api/records/world-story.ts'
import type { RelationRow } from '../novels/rows.ts'

export interface WorldRow {
  id: number
  user_id: number
  name: string
  description: string
  map_image_cover: string
  /** Seen on the world's own page; the cover is what lists show. */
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
  /** Whom it is written for: 1 for men, 2 for women. */
  gender: 1 | 2
  /** 0: only its author sees it. */
  privacy_status: 0 | 1
  /** 1: finished. */
  serial_status: 0 | 1
  chapter_count: number
  like_count: number
  heat: number
  is_favorite: 0 | 1
  main_character_ids: number[]
  supporting_character_ids: number[]
  /** What its author alone sees, but for the background. */
  objectives: StoryQuest
}

export interface WorldChapterRow {
  id: number
  story_id: number
  title: string
  /** From 1. */
  chapter_no: number
  audit_status: '' | 'pending' | 'approved' | 'rejected'
  status: 'draft' | 'published'
  is_locked: 0 | 1
  has_published_comic: boolean
  /** 0: nothing is written yet. */
  actual_word_count: number
  target_word_count: number
}

/** What stands in such a chapter. */
export interface WorldChapterTextRow {
  content_text: string
  outline: string
  /** JSON text; empty where nothing was found yet. */
  intelligence_json: string
  final_word_cost: number
  updated_at: string
}

/** Words that are held back for the text of a chapter, until it is written. */
export interface ChapterRunRow {
  id: number
  chapter_id: number
  held: number
  /** Its text is being written, or has been: its words are settled then. */
  isBegun?: true
}

/** A character at home in a world. */
export interface ResidentRow {
  id: number
  worldview_id: number
  character_id: number
  role_title: string
  /** As it was when they settled; the character's own biography without it. */
  intro?: string
  faction: string
  /** Words. */
  personality: string
  motivation: string
}

/** The same in a world, or in one of its stories: 0 for the world itself. */
export interface WorldRelationRow extends Omit<RelationRow, 'novel_id'> {
  worldview_id: number
  story_id: number
}

/** A world that is being created: it has an id before anybody can see it. */
export interface WorldDraftRow {
  id: number
  user_id: number
  fields: Record<string, unknown>
  bg_type: string
  continents: ({ id: number; grid?: unknown } & Record<string, unknown>)[]
  rules: Record<string, unknown>[]
  level_system: Record<string, unknown> | null
  /** Empty until a map was drawn. */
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

/** Characters of a world who talk about a new story, or about the next chapter of one. */
export interface MeetingRow {
  id: number
  user_id: number
  worldview_id: number
  /** Whose next chapter they talk about; none for a new story. */
  story_id?: number
  /** How many have led here. */
  turn: number
  created_at: string
  payload: Record<string, unknown> & { user_opinion: string }
  /** Looks that still find it running. */
  polls: number
  status: 1 | 2 | 3
  error_msg: string
  /** Nobody comes back to it. */
  has_story?: boolean
  result: {
    discussion: MeetingLine[]
    full_discussion: MeetingLine[]
    actual_cost: number
    word_count_remaining: number
  } | null
}
