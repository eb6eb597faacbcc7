import { seedVisits } from './seed/visits.ts'

export const hubTables = () => ({
  visits: seedVisits(),
  /** How users have arranged the hub: its tabs by user, the places of its cards as `user:type`. */
  creationTabs: {} as Record<string, object[]>,
  itemOrders: {} as Record<string, Record<string, number>>,
})
