import { seedVisits } from './seed/visits.ts'

export const hubTables = () => ({
  visits: seedVisits(),
  /**
   * How users have arranged their creation hub: the tabs by user id, and the positions of their characters and worlds
   * by `user:type`.
   */
  creationTabs: {} as Record<string, object[]>,
  itemOrders: {} as Record<string, Record<string, number>>,
})
