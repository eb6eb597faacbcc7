import type { LayoutSlot } from '@/api/records/comics'
import { listOrEmpty, numberOrZero } from '@/api/replies'

/**
 * The line between two slots (the places for pictures on a page) that touch each other. The numbers are fractions of
 * the page.
 */
export interface GutterLine {
  x1: number
  y1: number
  x2: number
  y2: number
}

type Axis = 'x' | 'y'
type Box = Record<Axis, { from: number; to: number }>
interface SharedEdge {
  at: number
  from: number
  to: number
}

const touchTolerance = 0.001
const minLength = 0.01

function boxOf({ x, y, w, h }: LayoutSlot): Box {
  const [left, top] = [numberOrZero(x), numberOrZero(y)]
  return { x: { from: left, to: left + numberOrZero(w) }, y: { from: top, to: top + numberOrZero(h) } }
}

/**
 * Finds the lines along which two boxes touch. For the x axis, these are boxes side by side, with a vertical line
 * between them. For the y axis, one box is above the other.
 */
function sharedEdgesAlong(axis: Axis, boxes: Box[]): SharedEdge[] {
  const otherAxis = axis === 'x' ? 'y' : 'x'
  const edges = new Map<string, SharedEdge>()
  function addSharedEdge(one: Box, other: Box) {
    const touches = (first: Box, second: Box) => Math.abs(first[axis].to - second[axis].from) < touchTolerance
    const first = touches(one, other) ? one : touches(other, one) ? other : null
    if (!first) return
    const from = Math.max(one[otherAxis].from, other[otherAxis].from)
    const to = Math.min(one[otherAxis].to, other[otherAxis].to)
    const edge = { at: first[axis].to, from, to }
    const key = Object.values(edge)
      .map((value) => value.toFixed(4))
      .join()
    // The small addend allows for rounding errors: 0.51 - 0.5 is slightly more than 0.01.
    if (to - from > minLength + 1e-9 && !edges.has(key)) edges.set(key, edge)
  }
  boxes.forEach((one, index) => boxes.slice(index + 1).forEach((other) => addSharedEdge(one, other)))
  return [...edges.values()].sort((one, other) => one.at - other.at || one.from - other.from)
}

/**
 * Returns the lines between the slots, the vertical ones first. Keep this order: `gutters` in the stored frame of a
 * page has one entry for each of these lines, in the same order.
 */
export function detectGutterLines(layout: unknown): GutterLine[] {
  const boxes = listOrEmpty<LayoutSlot>(layout).map(boxOf)
  return [
    ...sharedEdgesAlong('x', boxes).map(({ at, from, to }) => ({ x1: at, y1: from, x2: at, y2: to })),
    ...sharedEdgesAlong('y', boxes).map(({ at, from, to }) => ({ x1: from, y1: at, x2: to, y2: at })),
  ]
}

export const isVertical = ({ x1, x2 }: GutterLine) => Math.abs(x1 - x2) < 0.0001
