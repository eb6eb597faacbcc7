import type { Id } from './reply'

/** "scene" or "full"; others are shown as they come. */
export type AnalysisKind = string

/** A stored analysis as the history lists it. */
export interface BookAnalysisRow {
  id: Id
  analysis_type: AnalysisKind
  book_title?: string
  created_at?: string
  /** Words charged. */
  word_cost?: number
}

/** A new story modelled on the analysed book. */
export interface BookIdea {
  imitation_thinking?: string
  /** How many have been written. */
  generate_count?: number
}

/** The whole of it. */
export interface BookAnalysisRecord extends BookIdea {
  id: Id
  analysis_type: AnalysisKind
  result: AnalysisResult
}

/** What has just been analysed. */
export interface NewAnalysis {
  result?: AnalysisResult
  log_id?: Id
}

/** One of the two below, also as JSON text; of other kinds anything. */
type AnalysisResult = unknown

export interface SceneAnalysisResult {
  analysis_type?: string
  writing_style?: string
  style_advantage?: string
  private_library_config?: string
}

export interface FullBookAnalysisResult {
  book_info?: { title?: string; author?: string }
  creation_thinking?: string
  template_setting?: { genre?: string; style?: string; tone?: string; target_audience?: string }
  story_background?: string
  main_plot?: string
  story_highlights?: string
  popularity_reason?: string
}
