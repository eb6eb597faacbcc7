import type { BookAnalysisRecord, BookAnalysisRow } from '../../src/api/records/book-analysis.ts'

/** A scene or a book that the AI has taken apart. */
export interface AnalysisRow extends Required<BookAnalysisRow & BookAnalysisRecord> {
  id: number
  user_id: number
}

/** A priced job of the writing assistant. */
export interface AssistantJobRow {
  key: string
  user_id: number
  /** `chapter:3` or `short:7`. */
  scope: string
  operation: string
  body: Record<string, any>
  reserved: number
  state: 'quote' | 'running' | 'ready'
  /** Looks that still find it running. */
  polls: number
  result?: Record<string, unknown>
  finished_at: string
}
