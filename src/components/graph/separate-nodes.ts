import type { Position } from 'vis-network/esnext'

/** The space that a node and its name take up. */
export interface NodeSize {
  width: number
  height: number
}

/** Crowded graphs may keep some overlaps. More rounds would hardly improve them. */
const maxRounds = 50

/** Moves nodes apart that cover each other or each other's names. All other nodes stay where they are. */
export function separateNodes(
  positions: Record<string, Position>,
  sizes: Record<string, NodeSize>,
): Record<string, Position> {
  const nodes = Object.entries(positions).map(([id, position]) => ({ id, ...position, ...sizes[id]! }))
  const pairs = nodes.flatMap((one, index) => nodes.slice(index + 1).map((other) => [one, other] as const))

  function separate([one, other]: (typeof pairs)[number]) {
    const overlap = {
      x: (one.width + other.width) / 2 - Math.abs(one.x - other.x),
      y: (one.height + other.height) / 2 - Math.abs(one.y - other.y),
    }
    if (Math.min(overlap.x, overlap.y) < 1) return false
    const axis = overlap.x < overlap.y ? 'x' : 'y'
    const shift = (overlap[axis] / 2) * (one[axis] < other[axis] ? 1 : -1)
    one[axis] -= shift
    other[axis] += shift
    return true
  }
  for (let round = 0; round < maxRounds; round++) if (!pairs.filter(separate).length) break
  return Object.fromEntries(nodes.map(({ id, x, y }) => [id, { x, y }]))
}
