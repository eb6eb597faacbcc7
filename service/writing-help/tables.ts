import type { AssistantJobRow } from './rows.ts'
import { seedAnalyses } from './seed/analyses.ts'

export const writingHelpTables = () => ({
  analyses: seedAnalyses(),
  assistantJobs: {} as Record<string, AssistantJobRow>,
  /**
   * How many status requests it takes until a job of the assistant is done. With 0, the result is in the first reply.
   */
  assistantPolls: 0,
  /** How many times a user has asked for another idea. Keys are user ids. */
  ideaTurns: {} as Record<string, number>,
})
