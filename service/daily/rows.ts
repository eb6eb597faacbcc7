import type { SignInTask } from '../../src/api/records/daily-tasks.ts'

export interface SignIns {
  /** Days in a row, and the last of them. */
  streak: number
  last: string
  /** Dates before those. */
  earlier?: string[]
}

export type TaskRow = SignInTask & { id: number; user_id: number }
