import type { Position } from 'vis-network/esnext'

const span = (values: number[]) => Math.max(...values) - Math.min(...values)
const maxFactor = 1.4

/**
 * Stretches a layout in one direction and compresses it in the other, until its height divided by its width is close
 * to `targetRatio`.
 */
export function stretchToFit(
  positions: Record<string, Position>,
  targetRatio: number,
): Record<string, Position> {
  const nodePositions = Object.values(positions)
  // If there are only two nodes, they could be moved so close together that they cover the line between them.
  if (nodePositions.length < 3) return positions
  const currentRatio = span(nodePositions.map(({ y }) => y)) / span(nodePositions.map(({ x }) => x))
  const factor = Math.min(Math.max(Math.sqrt(targetRatio / currentRatio) || 1, 1 / maxFactor), maxFactor)
  return Object.fromEntries(
    Object.entries(positions).map(([id, { x, y }]) => [id, { x: x / factor, y: y * factor }]),
  )
}
