import type { ChapterIntel } from '../../src/api/records/chapter-intel.ts'
import type { PlotLineKind, PlotLine, PlotLineEvent } from '../../src/api/records/plot-line.ts'
import type { WorldChapterIntel } from '../../src/api/records/world-story.ts'

/** The fields that only short stories use: the text, and the settings from which AI writes it. */
export interface StoryParts {
  content: string
  category: string
  target_words: number
  story_background: string
  main_plot: string
  /** Lists of characters as JSON text, here and in `supportings`. */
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

/** A character of a novel. Characters that users chat with are stored as `OcCharacterRow`. */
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
  /** 1 if the last chapter says that this character must appear in the next one. */
  is_required_next_chapter?: 0 | 1
  current_situation?: string
}

/** How the character `from` is related to the character `to`. */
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
  /** 0 if the chapter belongs to no volume. */
  volume_id: number
  /** The ids of the plot lines that were chosen for the chapter, as JSON text. */
  timeline_ids: string
  /** This field and the next two hold what was extracted from the chapter when it was last saved, as JSON text. */
  final_characters_data: string
  foreshadow_result: string
  plot_line_result: string
}

/**
 * The text that a version belongs to: a chapter of a novel, a short story, or a chapter of a story that is set in a
 * world.
 */
export type Scope = `chapter:${number}` | `short:${number}` | `world:${number}`

/** A version of a text, from the list of versions that the user can restore. */
export interface GenerationRow {
  id: number
  scope: Scope
  generation_no: number
  created_at: string
  status: 'generating' | 'completed' | 'failed'
  content: string
  word_count: number
  /**
   * The changes of characters, foreshadows (hints at later events) and plot lines in this version. Only set for
   * chapters of novels.
   */
  chapter_intel?: ChapterIntel
  /** What AI has found in the text. Only set for chapters of stories in a world. */
  intelligence?: WorldChapterIntel
  /** The credits that the text has cost. Only set for chapters of stories in a world. */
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

/** The progress of an upgrade, which adds a timeline to a novel that was written before the app had timelines. */
export interface UpgradeRow {
  upgrade_status: 'pending' | 'processing' | 'completed' | 'failed'
  upgrade_progress: number
  upgraded_chapter_count: number
  upgrade_error?: string
}

export interface TemplateRow {
  id: number
  /** The owner of the template. 0 for templates of the system. */
  user_id: number
  is_system: 0 | 1
  name: string
  category: string
  sub_category: string
  description: string
  /** The readers for whom the template is meant. Empty if it suits everybody. */
  gender: string
  /** The questions that the user answers in this template, as JSON text. */
  fields: string
  create_time: string
}
