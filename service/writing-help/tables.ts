import type { AssistantJobRow } from './rows.ts'
import { seedAnalyses } from './seed/analyses.ts'

export const writingHelpTables = () => ({
  analyses: seedAnalyses(),
  assistantJobs: {} as Record<string, AssistantJobRow>,
  /** After how many looks a job of the assistant is done; at 0 it answers at once. */
  assistantPolls: 0,
  /** How often each user has asked for another idea. */
  ideaTurns: {} as Record<string, number>,
})
