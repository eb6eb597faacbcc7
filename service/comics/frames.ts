import { boxesOf } from './layouts.ts'

interface Line {
  style?: string
  color?: string
  width?: number
}
type Side = 'top' | 'right' | 'bottom' | 'left'
type Sides<Value> = Partial<Record<Side, Value>>

/**
 * The lines around the pictures of a comic page, as the editor sends them. `edges` has a line for each side. Frames
 * in an older format have no `edges`: their own `style`, `color` and `width` apply to all sides.
 */
export interface Frame extends Line {
  rotate?: number
  inset?: Sides<number>
  edges?: Sides<Line | null>
  gutters?: (Line | null)[]
  gutter_slant?: number
}

type Segment = readonly [x1: number, y1: number, x2: number, y2: number]

const isSamePosition = (one: number, other: number) => Math.abs(one - other) <= 1

/**
 * Returns the gaps between neighbouring pictures: first all vertical gaps, sorted from left to right, then all
 * horizontal gaps, sorted from top to bottom. The editor numbers the gaps in the same order.
 */
function gutterSegments(layout: string): Segment[] {
  const slots = boxesOf(layout).map(({ x, y, width, height }) => [x, y, x + width, y + height])
  const pairs = slots.flatMap((one, index) => slots.slice(index + 1).map((other) => [one, other]))
  const vertical: Segment[] = []
  const horizontal: Segment[] = []
  for (const [one, other] of pairs) {
    const [left, top, right, bottom] = one.map((value, at) =>
      (at < 2 ? Math.max : Math.min)(value, other[at]),
    )
    if (isSamePosition(one[2], other[0]) && bottom - top > 10) vertical.push([one[2], top, one[2], bottom])
    if (isSamePosition(one[3], other[1]) && right - left > 10) horizontal.push([left, one[3], right, one[3]])
  }
  vertical.sort((one, other) => one[0] - other[0] || one[1] - other[1])
  horizontal.sort((one, other) => one[1] - other[1] || one[0] - other[0])
  return [...vertical, ...horizontal]
}

/**
 * Removes all characters that do not belong in a colour. The value comes from a request and is inserted into an SVG
 * file.
 */
export const safeColour = (colour: unknown, otherwise: string) =>
  String(colour ?? '').replace(/[^#\w(),.% ]/g, '') || otherwise

const strokeAttributes: Record<string, string> = {
  rough: 'stroke-dasharray="40 3 18 2"',
  round: 'stroke-linecap="round"',
  shadow: 'opacity="0.5"',
}

function drawLine([x1, y1, x2, y2]: Segment, { style = '', color, width = 2 }: Line) {
  const distance = ['double', 'white_gutter', 'dashed_double'].includes(style) ? 0.6 * width + 1 : 0
  const [dx, dy] = Math.abs(x2 - x1) < Math.abs(y2 - y1) ? [distance, 0] : [0, distance]
  const stroke = `stroke="${safeColour(color, '#1a1a1a')}" stroke-width="${Number(width) || 2}" ${strokeAttributes[style] ?? ''}`
  return (distance ? [-1, 1] : [0])
    .map((side) => [x1 + dx * side, y1 + dy * side, x2 + dx * side, y2 + dy * side])
    .map(([left, top, right, bottom]) => `<path d="M${left} ${top}L${right} ${bottom}" ${stroke}/>`)
    .join('')
}

/** Draws the borders around the pictures of a comic page as SVG, in pixels of the page. */
export function drawFrame(layout: string, frame: Frame) {
  const uniformLine = frame.style ? frame : null
  const edges: Frame['edges'] = frame.edges ?? {
    top: uniformLine,
    right: uniformLine,
    bottom: uniformLine,
    left: uniformLine,
  }
  const { top = 0, right = 0, bottom = 0, left = 0 } = frame.inset ?? {}
  const panels = boxesOf(layout).map(({ x, y, width, height }) => {
    const [x1, y1] = [x + width * left, y + height * top]
    const [x2, y2] = [x + width * (1 - right), y + height * (1 - bottom)]
    const lines = [
      edges.top && drawLine([x1, y1, x2, y1], edges.top),
      edges.right && drawLine([x2, y1, x2, y2], edges.right),
      edges.bottom && drawLine([x1, y2, x2, y2], edges.bottom),
      edges.left && drawLine([x1, y1, x1, y2], edges.left),
    ]
    const turn = `rotate(${Number(frame.rotate) || 0} ${x + width / 2} ${y + height / 2})`
    return `<g transform="${turn}">${lines.filter(Boolean).join('')}</g>`
  })
  const slant = Math.tan(((Number(frame.gutter_slant) || 0) * Math.PI) / 180)
  const gutters = gutterSegments(layout).map(([x1, y1, x2, y2], index) => {
    const gutter = frame.gutters?.[index]
    const [dx, dy] = [((y2 - y1) / 2) * slant, ((x2 - x1) / 2) * slant]
    return gutter ? drawLine([x1 + dx, y1 + dy, x2 - dx, y2 - dy], gutter) : ''
  })
  return [...panels, ...gutters].join('')
}

/** Draws a sample of a line style for the editor's list of styles. */
export const drawLineStyle = (width: string, height: string, style: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 120 80">
  <rect width="120" height="80" fill="#eef0ee"/>${drawLine([16, 40, 104, 40], { style, width: 8, color: style === 'white_gutter' ? '#ffffff' : '#2b2a2e' })}</svg>`
