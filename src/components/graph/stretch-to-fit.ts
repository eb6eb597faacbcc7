import type { Position } from 'vis-network/esnext'

const span = (values: number[]) => Math.max(...values) - Math.min(...values)
const most = 1.4

/** The same places, drawn out and pressed together until they are about as high as wide as asked. */
export function filling(places: Record<string, Position>, height: number): Record<string, Position> {
  const all = Object.values(places)
  // Two alone would hide the line between them.
  if (all.length < 3) return places
  const own = span(all.map(({ y }) => y)) / span(all.map(({ x }) => x))
  const factor = Math.min(Math.max(Math.sqrt(height / own) || 1, 1 / most), most)
  return Object.fromEntries(
    Object.entries(places).map(([id, { x, y }]) => [id, { x: x / factor, y: y * factor }]),
  )
}
