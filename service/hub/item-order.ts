import type { Call } from '../core/call.ts'

export const orderKey = ({ user }: Call, type: unknown) => `${user.id}:${type}`

/** Sorts characters, worlds or stories as the user has arranged them. Those without a position come last. */
export function sortByUserOrder<Row extends { id: number }>(call: Call, type: string, rows: Row[]) {
  const positions = call.store.itemOrders[orderKey(call, type)] ?? {}
  const positionOf = ({ id }: Row) => positions[id] ?? rows.length
  return rows.sort((one, other) => positionOf(one) - positionOf(other))
}

/** Places a new character, world or story before all others of the user. */
export function placeFirst(call: Call, type: 'character' | 'world' | 'story', id: number) {
  const positions = (call.store.itemOrders[orderKey(call, type)] ??= {})
  positions[id] = Math.min(0, ...Object.values(positions)) - 1
}
