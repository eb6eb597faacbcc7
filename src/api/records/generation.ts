import type { Id } from './reply'

/** An entry in the history of generated texts. The author can restore its text. */
export interface GenerationHistoryItem {
  id: Id
  generation_no: number
  created_at: string
  /**
   * "completed" or "failed". With any other value, the text is still being written. World chapters are different: only
   * "generating" means that the text is still being written, and any unknown value means that it has failed.
   */
  status: string
  word_count: number
  /** The credits that the text has cost. */
  final_word_cost?: number
  /** The beginning of the text, or null while it is still being written. */
  content_preview?: string | null
  content?: string
}
