import type { Id } from './reply'

/** A work: a long novel, or a short story when `is_short` is 1 (or "1"). */
export interface Novel {
  id: Id
  title: string
  author_name?: string
  cover_image?: string
  is_short?: number | string
  gender?: string
  idea?: string
  /** One text of headed sections. */
  outline?: string
  /** A colour or a gradient for the work's card. */
  background_color?: string
  chapter_count?: number
  total_words?: number
  last_chapter_title?: string
  template_category?: string
  template_subcategory?: string
  template?: NovelTemplate | null
  /** Field names and their values, as an object or as its JSON text. */
  template_data?: string | Record<string, unknown> | null
}

/** Its text, and what it is written from. */
export interface ShortStory extends Novel {
  category?: string
  target_words?: number | string
  story_background?: string
  main_plot?: string
  /** Lists, or the JSON text of lists. */
  protagonists?: unknown
  supportings?: unknown
  content?: string
}

export interface NovelTemplate {
  id: Id
  name: string
  category?: string
  sub_category?: string
  description?: string
  /** Of its readers, separated by commas; empty for all. */
  gender?: string
  /** 1 (or "1") for the built-in ones. */
  is_system?: number | string | boolean
  create_time?: string
  /** JSON text of a list of `TemplateField`. */
  fields?: string
}

export interface TemplateField {
  field: string
  type?: string
  required?: boolean
}

export interface NovelVolume {
  id: Id
  volume_name: string
  chapter_count?: number
}

export interface NovelChapter {
  id: Id
  novel_id?: Id
  volume_id?: Id | null
  chapter_num?: number
  chapter_title?: string
  content?: string
  chapter_outline?: string
  word_count?: number
  max_words?: number | string
  target_words?: number
  /** JSON text of a list. */
  timeline_ids?: string
  /** Stored findings, each as JSON text or as an object. */
  final_characters_data?: unknown
  foreshadow_result?: unknown
  plot_line_result?: unknown
}
