import { addRow } from '../core/rows.ts'
import { ownedBy } from '../money/money.ts'
import type { Call } from '../core/call.ts'
import { levelOf } from './creators.ts'
import { firstAchievements } from './seed/achievements.ts'

/** Computes the progress of some achievements, by name. The progress of all others never changes. */
const progressCounters: Record<string, (call: Call) => number> = {
  落笔成文: ({ store, user }) => ownedBy(store.novels, user).length,
  渐入佳境: (call) => levelOf(call).level,
  掌灯人: (call) => levelOf(call).level,
}

/** Returns the user's achievements with their latest progress. A new user gets them at the first request. */
export function achievementsOf(call: Call) {
  const { store, user } = call
  if (!ownedBy(store.achievements, user).length)
    for (const row of firstAchievements(user.id)) addRow(store.achievements, row)
  const rows = ownedBy(store.achievements, user).reverse()
  for (const row of rows.filter(({ name, status }) => progressCounters[name!] && !status)) {
    row.progress = progressCounters[row.name!]!(call)
    row.status = row.progress >= row.condition_value! ? 1 : 0
  }
  return rows
}
