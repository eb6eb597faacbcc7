import { tableOf } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import type { VisitRow } from '../rows.ts'

/** Creates the visits of user 1 to characters, worlds and stories. They fill three pages of the list of visits. */
export const seedVisits = () =>
  tableOf(
    Array.from({ length: 45 }, (_, index): VisitRow => ({
      id: index + 1,
      user_id: 1,
      target_type: (['character', 'world', 'story'] as const)[index % 3],
      target_id: index + 1,
      visited_at: hoursAgo(index * 5 + 1),
    })),
  )
