import type { LayoutSlot } from '@/api/records/comics'
import { listOrEmpty, numberOrZero } from '@/api/replies'

/** The line between two slots that touch, in fractions of the page. */
export interface GutterLine {
  x1: number
  y1: number
  x2: number
  y2: number
}

type Axis = 'x' | 'y'
type Box = Record<Axis, { from: number; to: number }>
interface Gap {
  at: number
  from: number
  to: number
}

const sameLine = 0.001
const shortest = 0.01

function boxOf({ x, y, w, h }: LayoutSlot): Box {
  const [left, top] = [numberOrZero(x), numberOrZero(y)]
  return { x: { from: left, to: left + numberOrZero(w) }, y: { from: top, to: top + numberOrZero(h) } }
}

/** Where boxes lie side by side along an axis. */
function gapsAlong(axis: Axis, boxes: Box[]): Gap[] {
  const across = axis === 'x' ? 'y' : 'x'
  const gaps = new Map<string, Gap>()
  function note(one: Box, other: Box) {
    const touches = (first: Box, second: Box) => Math.abs(first[axis].to - second[axis].from) < sameLine
    const first = touches(one, other) ? one : touches(other, one) ? other : null
    if (!first) return
    const from = Math.max(one[across].from, other[across].from)
    const to = Math.min(one[across].to, other[across].to)
    const gap = { at: first[axis].to, from, to }
    const key = Object.values(gap)
      .map((value) => value.toFixed(4))
      .join()
    // Fractions such as 0.51 - 0.5 come out a trifle too long.
    if (to - from > shortest + 1e-9 && !gaps.has(key)) gaps.set(key, gap)
  }
  boxes.forEach((one, place) => boxes.slice(place + 1).forEach((other) => note(one, other)))
  return [...gaps.values()].sort((one, other) => one.at - other.at || one.from - other.from)
}

/**
 * The upright ones first. A page's frame has one entry for each, in this order, which follows from the layout as it is
 * stored.
 */
export function detectGutterLines(layout: unknown): GutterLine[] {
  const boxes = listOrEmpty<LayoutSlot>(layout).map(boxOf)
  return [
    ...gapsAlong('x', boxes).map(({ at, from, to }) => ({ x1: at, y1: from, x2: at, y2: to })),
    ...gapsAlong('y', boxes).map(({ at, from, to }) => ({ x1: from, y1: at, x2: to, y2: at })),
  ]
}

export const isUpright = ({ x1, x2 }: GutterLine) => Math.abs(x1 - x2) < 0.0001
