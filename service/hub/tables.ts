import { seedVisits } from './seed/visits.ts'

export const hubTables = () => ({
  visits: seedVisits(),
  /** The tabs of the creation hub, as each user has arranged them. The keys are user ids. */
  creationTabs: {} as Record<string, object[]>,
  /**
   * The order of each user's characters, worlds and stories. The key `1:character` stands for the characters of user 1.
   * Its value contains the position of each character, by character id.
   */
  itemOrders: {} as Record<string, Record<string, number>>,
})
