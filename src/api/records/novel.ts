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

/** With what was filled in for an idea. */
export interface FilledTemplate extends NovelTemplate {
  template_fields?: TemplateField[]
  /** Values by field, as a record or its JSON text. */
  template_data?: string | Record<string, unknown>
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

/** A work that is to be created. */
export interface NewWork {
  title: string
  author_name?: string
  gender?: string
  idea?: string
  template_id?: Id
  template_data?: Record<string, unknown>
  cover_mode?: string
  cover_image?: string
  category?: string
  /** Either is taken. */
  sub_category?: string
  subCategory?: string
  /** Both mark a short story. */
  type?: string
  is_short?: number
  /** Its author writes it by hand. */
  manual_writing?: boolean
  /** Of a short story. */
  target_words?: number | ''
  story_background?: string
  main_plot?: string
  protagonists?: object[]
  supportings?: object[]
}

/** A chapter that is to be created: from a plan, or with its text. */
export interface NewChapter {
  novel_id?: Id
  chapter_title: string
  chapter_outline?: string
  max_words?: number
  timeline_ids?: Id[]
  expected_plot?: string
  characters?: { selected: Id[]; list: object[]; allowAdd: number; allowRemove: number; conflict: string }
  foreshadows?: { autoSelect: number; selected: Id[] }
  chapter_num?: number | string
  content?: string
}

/** What a plain cover is made of. */
export interface TitledWork {
  title: string
  author_name: string
  category: string
}

/** What a cover is painted from. */
export interface DescribedWork extends TitledWork {
  sub_category: string
  gender: string
  idea: string
  template_description: string
}

/** The action says how it is drawn; without one a short story gets its cover. */
export interface CoverRequest extends Partial<DescribedWork> {
  action?: 'ai_generate' | 'default_generate'
  style?: 'short-story'
  /** A short story that has a cover. */
  novel_id?: Id
}

/** A chapter whose text is to be written: from its title, or from a wish. */
export interface ChapterTextRequest {
  novel_id?: Id
  chapter_num: string
  chapter_title: string
  prompt?: string
}

/** A chapter that is to be read as it stands, for what it says of the story. */
export interface ChapterAnalysisRequest {
  chapter_id: Id
  content: string
  timeline_ids: Id[]
  private_library: null
  extract_mode: true
}
