import type { BookAnalysisRecord, BookAnalysisRow } from '../../src/api/records/book-analysis.ts'

export interface AnalysisRow extends Required<BookAnalysisRow & BookAnalysisRecord> {
  id: number
  user_id: number
}

/** A job of the writing assistant. It is stored when the user asks for its price. */
export interface AssistantJobRow {
  key: string
  user_id: number
  /** The work that the job is for, such as `chapter:3` or `short:7`. */
  scope: string
  operation: string
  body: Record<string, any>
  reserved: number
  state: 'quote' | 'running' | 'ready'
  /** How many more status requests will be told that the job is still running. */
  polls: number
  result?: Record<string, unknown>
  finished_at: string
}
