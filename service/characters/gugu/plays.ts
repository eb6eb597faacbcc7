import type { Call } from '../../core/call.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'
import { pointsOf } from './points.ts'
import type { PlayRow } from './rows.ts'

/**
 * Adventures (stories that AI writes about a character) are unlocked with 咕咕值, the points that the user collects with
 * the character. Limited adventures (限定) cannot be unlocked with points, so this service always keeps them locked.
 */
const isUnlocked = (play: PlayRow, total: number) => !play.is_limited && play.unlock_gugu <= total

const sortOrders: Record<string, (one: PlayRow, other: PlayRow) => number> = {
  unlock_asc: (one, other) => one.unlock_gugu - other.unlock_gugu,
  unlock_desc: (one, other) => other.unlock_gugu - one.unlock_gugu,
}

/** Returns the adventures that are on offer for a character, filtered and sorted as the user has chosen. */
export function playsFor(call: Call) {
  const { category, keyword, status, sort } = call.query
  const { total } = pointsOf(call, Number(call.query.character_id))
  const all = rowsOf(call.store.plays).map((play) => ({
    ...play,
    is_unlocked: isUnlocked(play, total) ? 1 : 0,
  }))
  const filteredPlays = searchRows(all, keyword, ({ name }) => [name]).filter(
    (play) =>
      (!category || (category === 'limited' ? play.is_limited : play.category === category)) &&
      (!['locked', 'unlocked'].includes(status) || (status === 'unlocked') === Boolean(play.is_unlocked)),
  )
  return {
    plays: sortOrders[sort] ? filteredPlays.sort(sortOrders[sort]) : filteredPlays,
    gugu_total: total,
    next_target: all.find((play) => !play.is_unlocked && !play.is_limited) ?? null,
    categories: [...new Set(all.map((play) => play.category))].map((key) => ({ key, label: key })),
  }
}
