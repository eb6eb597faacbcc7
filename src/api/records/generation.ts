import type { Id } from './reply'

/** One stored generation of a text. */
export interface GenerationHistoryItem {
  id: Id
  generation_no: number
  created_at: string
  /** "completed", "failed"; anything else is still running. */
  status: string
  word_count: number
  /** Words charged for it. */
  final_word_cost?: number
  /** Null while it is being written. */
  content_preview?: string | null
  content?: string
}
