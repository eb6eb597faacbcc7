import type { Id } from './reply'

/** A long novel, or a short story if `is_short` is 1 (or "1"). */
export interface Novel {
  id: Id
  title: string
  author_name?: string
  cover_image?: string
  is_short?: number | string
  gender?: string
  idea?: string
  /** The whole outline as one text, which is divided by headings. */
  outline?: string
  /** The background of the novel's card: a colour or a gradient. */
  background_color?: string
  chapter_count?: number
  total_words?: number
  last_chapter_title?: string
  template_category?: string
  template_subcategory?: string
  template?: NovelTemplate | null
  /** The values of the template's fields, as an object or as its JSON text. */
  template_data?: string | Record<string, unknown> | null
}

/** A short story with its text, and with the plan from which AI has written it. */
export interface ShortStory extends Novel {
  category?: string
  target_words?: number | string
  story_background?: string
  main_plot?: string
  /**
   * The main characters, as a list or as its JSON text. The next field contains the supporting characters in the same
   * form.
   */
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
  /** The readers for whom the template is meant, separated by commas. An empty text means all readers. */
  gender?: string
  /** 1 (or "1") if the template comes with the app, and 0 if the user has created it. */
  is_system?: number | string | boolean
  create_time?: string
  /** The fields that the author has to fill in: the JSON text of a list of `TemplateField`. */
  fields?: string
}

/** A template together with the values that AI has filled in for the author's idea. */
export interface FilledTemplate extends NovelTemplate {
  template_fields?: TemplateField[]
  /** The values by field name, as an object or as its JSON text. */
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
  /** The ids of the plot lines that the chapter continues: the JSON text of a list. */
  timeline_ids?: string
  /**
   * What AI has found in the chapter's text about its characters. This field and the next two each contain an object
   * or its JSON text.
   */
  final_characters_data?: unknown
  foreshadow_result?: unknown
  plot_line_result?: unknown
}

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
  /** The service accepts the subcategory in this field or in `subCategory`. */
  sub_category?: string
  subCategory?: string
  /** "short" for a short story. `is_short` is then 1. */
  type?: string
  is_short?: number
  /** Whether the author writes the story without AI. */
  manual_writing?: boolean
  /**
   * The planned length. This field and the ones below describe short stories, but requests for novels can contain
   * them, too.
   */
  target_words?: number | ''
  story_background?: string
  main_plot?: string
  protagonists?: object[]
  supportings?: object[]
}

/**
 * The request that creates a chapter. It contains either a plan from which AI writes the text, or the text itself.
 */
export interface NewChapter {
  novel_id?: Id
  chapter_title: string
  chapter_outline?: string
  max_words?: number
  timeline_ids?: Id[]
  expected_plot?: string
  /** `conflict` is the plot that the author wishes for the chapter. */
  characters?: { selected: Id[]; list: object[]; allowAdd: number; allowRemove: number; conflict: string }
  foreshadows?: { autoSelect: number; selected: Id[] }
  chapter_num?: number | string
  content?: string
}

/** The data for a plain cover, which is made without AI. */
export interface PlainCoverRequest {
  title: string
  author_name: string
  category: string
}

export interface AiCoverRequest extends PlainCoverRequest {
  sub_category: string
  gender: string
  idea: string
  template_description: string
}

/** The request for a new cover. AI draws it, unless `action` is "default_generate": the cover is then a plain one. */
export interface CoverRequest extends Partial<AiCoverRequest> {
  action?: 'ai_generate' | 'default_generate'
  style?: 'short-story'
  /** The short story that gets a new cover. Left out while the story is being created. */
  novel_id?: Id
}

/** The request with which AI writes the text of a chapter, based on its title or on the author's `prompt`. */
export interface ChapterTextRequest {
  novel_id?: Id
  chapter_num: string
  chapter_title: string
  prompt?: string
}

/** The request with which AI analyses the text of a chapter, for example for new characters and plot lines. */
export interface ChapterAnalysisRequest {
  chapter_id: Id
  content: string
  timeline_ids: Id[]
  private_library: null
  extract_mode: true
}
