import type { DailyTask } from '../../src/api/records/daily-tasks.ts'

export interface SignIns {
  /** The number of days in a row on which the user has signed in, up to `last`. */
  streak: number
  last: string
  /** The dates of older sign-ins. Days of the current streak may be among them. */
  earlier?: string[]
}

export type TaskRow = DailyTask & { id: number; user_id: number }
