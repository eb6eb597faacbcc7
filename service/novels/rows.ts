import type { ChapterIntel } from '../../src/api/records/chapter-intel.ts'
import type { PlotLineKind, PlotLine, PlotLineEvent } from '../../src/api/records/plot-line.ts'
import type { WorldChapterIntel } from '../../src/api/records/world-story.ts'

/** The text of a short story, and what it is written from. */
export interface StoryParts {
  content: string
  category: string
  target_words: number
  story_background: string
  main_plot: string
  /** JSON text of a list. */
  protagonists: string
  supportings: string
}

export interface NovelRow extends StoryParts {
  id: number
  user_id: number
  title: string
  author_name: string
  cover_image: string
  is_short: 0 | 1
  gender: string
  idea: string
  outline: string
  template_id: number
  template_data: string
  created_at: string
  background_color?: string
}

/** Somebody in a novel. */
export interface CharacterRow {
  id: number
  novel_id: number
  name: string
  gender: string
  age: string
  identity: string
  personality: string
  biography: string
  type: 'protagonist' | 'supporting'
  exit_chapter: number | null
  /** 1: the last chapter has named this character for the next one. */
  is_required_next_chapter?: 0 | 1
  current_situation?: string
}

/** Who is what to whom. */
export interface RelationRow {
  id: number
  novel_id: number
  from: number
  to: number
  relationship: string
  description: string
  directional: boolean
}

export interface VolumeRow {
  id: number
  novel_id: number
  volume_name: string
}

export interface ChapterRow {
  id: number
  novel_id: number
  chapter_num: number
  chapter_title: string
  content: string
  chapter_outline: string
  word_count: number
  target_words: number
  max_words: number
  /** 0: in no volume. */
  volume_id: number
  /** JSON text, as are the findings of the last save. */
  timeline_ids: string
  final_characters_data: string
  foreshadow_result: string
  plot_line_result: string
}

/** A chapter or a short story, as its versions name it; `world` is a chapter of a story that is set in one. */
export type Scope = `chapter:${number}` | `short:${number}` | `world:${number}`

/** One AI version of a text. */
export interface GenerationRow {
  id: number
  scope: Scope
  generation_no: number
  created_at: string
  status: 'generating' | 'completed' | 'failed'
  content: string
  word_count: number
  /** Only chapters have any. */
  chapter_intel?: ChapterIntel
  /** Only chapters of worlds have these. */
  intelligence?: WorldChapterIntel
  final_word_cost?: number
}

export interface ForeshadowRow {
  id: number
  novel_id: number
  name: string
  content: string
  progress: string
  status: 'ongoing' | 'appeared' | 'resolved'
  appeared_chapter: number
  latest_progress_chapter: number
  chapter_ids: number[]
}

export interface PlotLineRow extends PlotLine {
  id: number
  novel_id: number
  line_type: PlotLineKind
  color: string
}

export interface PlotEventRow extends PlotLineEvent {
  id: number
  plot_line_id: number
  chapter_num: number
}

/** The reading of a novel that was written before there was a timeline. */
export interface UpgradeRow {
  upgrade_status: 'pending' | 'processing' | 'completed' | 'failed'
  upgrade_progress: number
  upgraded_chapter_count: number
  upgrade_error?: string
}

export interface TemplateRow {
  id: number
  /** 0: a template of the system. */
  user_id: number
  is_system: 0 | 1
  name: string
  category: string
  sub_category: string
  description: string
  /** Empty: for every audience. */
  gender: string
  /** JSON text. */
  fields: string
  create_time: string
}
