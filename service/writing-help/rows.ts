import type { BookAnalysisRecord, BookAnalysisRow } from '../../src/api/records/book-analysis.ts'

export interface AnalysisRow extends Required<BookAnalysisRow & BookAnalysisRecord> {
  id: number
  user_id: number
}

/** A task for the AI writing assistant, such as a correction. It is stored when the app asks for its price. */
export interface AssistantJobRow {
  key: string
  user_id: number
  /** The chapter or short story for which the user has opened the assistant, such as `chapter:3` or `short:7`. */
  scope: string
  operation: string
  body: Record<string, any>
  reserved: number
  state: 'quote' | 'running' | 'ready'
  /** How many more times the app has to ask for the status until AI has finished the task. */
  polls: number
  result?: Record<string, unknown>
  finished_at: string
}
