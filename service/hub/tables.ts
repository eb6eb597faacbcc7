import { seedVisits } from './seed/visits.ts'

export const hubTables = () => ({
  visits: seedVisits(),
  /** The tabs of the creation hub, as each user has arranged them. The keys are user ids. */
  creationTabs: {} as Record<string, object[]>,
  /**
   * The positions in which users have put their characters and worlds. The keys are `user:type`, such as
   * `1:character`.
   */
  itemOrders: {} as Record<string, Record<string, number>>,
})
