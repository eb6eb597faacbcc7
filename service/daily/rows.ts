import type { SignInTask } from '../../src/api/records/daily-tasks.ts'

export interface SignIns {
  /** The number of days in a row on which the user has signed in, up to `last`. */
  streak: number
  last: string
  /**
   * The dates of sign-ins before `last`. Dates of the current streak can be left out, because they follow from
   * `streak`.
   */
  earlier?: string[]
}

export type TaskRow = SignInTask & { id: number; user_id: number }
