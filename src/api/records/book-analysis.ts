import type { Id } from './reply'

/**
 * "scene" for the analysis of a scene, "full" for that of a whole book. The history has names for these two kinds.
 * For any other kind, it shows this value itself.
 */
export type AnalysisKind = string

/** An analysis in the user's history, without its result. */
export interface BookAnalysisRow {
  id: Id
  analysis_type: AnalysisKind
  book_title?: string
  created_at?: string
  /** The credits that the analysis has cost. */
  word_cost?: number
}

/** An idea for a new story, modelled on the analysed book. */
export interface BookIdea {
  /** The text of the idea. */
  imitation_thinking?: string
  /** How many ideas for new stories AI has written for this analysis so far. */
  generate_count?: number
}

/**
 * An analysis from the user's history, with its result. AI can also invent a new story that is modelled on the
 * analysed book. The record contains the latest idea for such a story.
 */
export interface BookAnalysisRecord extends BookIdea {
  id: Id
  analysis_type: AnalysisKind
  result: AnalysisResult
}

/** The reply to a request for an analysis. `log_id` is the id of the analysis in the user's history. */
export interface NewAnalysis {
  result?: AnalysisResult
  log_id?: Id
}

/**
 * A `SceneAnalysisResult` or a `FullBookAnalysisResult`, as a record or as its JSON text. If the analysis is neither
 * "scene" nor "full", its result can have any form.
 */
type AnalysisResult = unknown

export interface SceneAnalysisResult {
  analysis_type?: string
  writing_style?: string
  style_advantage?: string
  private_library_config?: string
}

export interface FullBookAnalysisResult {
  book_info?: { title?: string; author?: string }
  /** The ideas behind the analysed book (创作思路). */
  creation_thinking?: string
  template_setting?: { genre?: string; style?: string; tone?: string; target_audience?: string }
  story_background?: string
  main_plot?: string
  story_highlights?: string
  popularity_reason?: string
}
