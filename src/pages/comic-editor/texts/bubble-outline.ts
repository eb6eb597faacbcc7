import type { BubbleShape, BubbleTail } from './text-layer'

interface Point {
  x: number
  y: number
}

/** The space between a bubble's body and its box, in percent of the box. The tail is drawn there. */
export interface Margins {
  top: number
  right: number
  bottom: number
  left: number
}

const margins = (top: number, right: number, bottom: number, left: number): Margins => ({
  top,
  right,
  bottom,
  left,
})
const bodyMargins: Record<BubbleTail, Margins> = {
  'bottom-left': margins(2.7, 2.1, 20.8, 16.3),
  bottom: margins(2.7, 2.5, 20.8, 2.5),
  'bottom-right': margins(2.7, 16.3, 20.8, 2.1),
  'top-left': margins(20.8, 2.1, 2.7, 16.3),
  top: margins(20.8, 2.5, 2.7, 2.5),
  'top-right': margins(20.8, 16.3, 2.7, 2.1),
  left: margins(3.3, 2.1, 3.3, 16.3),
  right: margins(3.3, 16.3, 3.3, 2.1),
}
export const marginsOf = (tail: string): Margins =>
  bodyMargins[tail as BubbleTail] ?? bodyMargins['bottom-left']

/**
 * `root` is the point where the tail leaves the body, relative to the centre of the body: -1 and 1 are its edges.
 * `tip` is the end of the tail, as fractions of the box.
 */
const tails: Record<BubbleTail, { root: Point; tip: Point }> = {
  'bottom-left': { root: { x: -0.5, y: 1 }, tip: { x: 0.07, y: 0.97 } },
  bottom: { root: { x: 0, y: 1 }, tip: { x: 0.42, y: 0.97 } },
  'bottom-right': { root: { x: 0.5, y: 1 }, tip: { x: 0.93, y: 0.97 } },
  'top-left': { root: { x: -0.5, y: -1 }, tip: { x: 0.07, y: 0.03 } },
  top: { root: { x: 0, y: -1 }, tip: { x: 0.58, y: 0.03 } },
  'top-right': { root: { x: 0.5, y: -1 }, tip: { x: 0.93, y: 0.03 } },
  left: { root: { x: -1, y: 0.1 }, tip: { x: 0.02, y: 0.68 } },
  right: { root: { x: 1, y: 0.1 }, tip: { x: 0.98, y: 0.68 } },
}

interface Body {
  centre: Point
  /** Half of the body's width, and half of its height. */
  x: number
  y: number
}

/**
 * Returns the point at an angle on the ellipse that fills the body. A `reach` below 1 moves it towards the centre.
 */
const pointAt = ({ centre, x, y }: Body, angle: number, reach = 1): Point => ({
  x: centre.x + Math.cos(angle) * x * reach,
  y: centre.y + Math.sin(angle) * y * reach,
})
const evenAngles = (count: number) =>
  Array.from({ length: count }, (_, index) => (index / count) * 2 * Math.PI)

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)
const between = (one: Point, other: Point, part: number): Point => ({
  x: one.x + (other.x - one.x) * part,
  y: one.y + (other.y - one.y) * part,
})

const coordinates = ({ x, y }: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`
const polygon = (points: Point[]) => `M${points.map(coordinates).join('L')}Z`

function roundedBox({ centre, x, y }: Body, radius: number): Point[] {
  const corners = [
    { x: 1, y: 1 },
    { x: -1, y: 1 },
    { x: -1, y: -1 },
    { x: 1, y: -1 },
  ]
  const steps = radius ? 8 : 0
  return corners.flatMap((side, corner) =>
    Array.from({ length: steps + 1 }, (_, step) => {
      const turn = ((corner + (steps && step / steps)) * Math.PI) / 2
      return {
        x: centre.x + side.x * (x - radius) + Math.cos(turn) * radius,
        y: centre.y + side.y * (y - radius) + Math.sin(turn) * radius,
      }
    }),
  )
}

const lengthOf = (line: Point[]) =>
  line.reduce((sum, point, index) => sum + distance(point, line[(index + 1) % line.length]), 0)

/** Returns the point that is reached by following a closed line for `rest` pixels from its first point. */
function pointAlong(line: Point[], rest: number): Point {
  for (let index = 0; ; index = (index + 1) % line.length) {
    const [from, to] = [line[index], line[(index + 1) % line.length]]
    const length = distance(from, to)
    if (rest <= length) return length ? between(from, to, rest / length) : from
    rest -= length
  }
}

/**
 * Returns the closed `line` with another first point: the one where it crosses the straight line from `centre` to
 * `tip`.
 */
function startTowards(line: Point[], centre: Point, tip: Point): Point[] {
  const side = (point: Point) =>
    (tip.x - centre.x) * (point.y - centre.y) - (tip.y - centre.y) * (point.x - centre.x)
  const isAhead = (point: Point) =>
    (tip.x - centre.x) * (point.x - centre.x) + (tip.y - centre.y) * (point.y - centre.y) > 0
  const index = line.findIndex((from, index) => {
    const to = line[(index + 1) % line.length]
    return isAhead(between(from, to, 0.5)) && side(from) < 0 !== side(to) < 0
  })
  const [from, to] = [line[index], line[(index + 1) % line.length]]
  const crossing = between(from, to, side(from) / (side(from) - side(to)))
  return [crossing, ...line.slice(index + 1), ...line.slice(0, index + 1)]
}

/** Draws the outline of a body that continues into a curved tail. */
function withTail(line: Point[], body: Body, aim: Point, tip: Point) {
  const root = startTowards(line, body.centre, aim)
  const width = Math.min(Math.max(Math.min(body.x, body.y) * 0.3, 3), 11)
  const length = lengthOf(root)
  const [begin, end] = [pointAlong(root, width), pointAlong(root, length - width)]
  let walked = 0
  const rest = root.filter((point, index) => {
    walked += index ? distance(root[index - 1], point) : 0
    return walked > width && walked < length - width
  })
  /** The tail is curved, so both of its sides bend in the same direction. */
  const bend = { x: (tip.y - root[0].y) * 0.2, y: (root[0].x - tip.x) * 0.2 }
  const turn = tip.x < body.centre.x === tip.y > body.centre.y ? -1 : 1
  const bent = (from: Point) => {
    const middle = between(from, tip, 0.5)
    return { x: middle.x + bend.x * turn, y: middle.y + bend.y * turn }
  }
  return `M${[begin, ...rest, end].map(coordinates).join('L')}Q${coordinates(bent(end))} ${coordinates(tip)}Q${coordinates(bent(begin))} ${coordinates(begin)}Z`
}

/** The lengths of the spikes look random. They are fixed, so that a bubble looks the same each time it is drawn. */
const spikeLengths = [1, 0.86, 0.97, 0.82, 0.93, 1, 0.84, 0.95]

/** Draws a bubble with spikes. The spike nearest to `tip` becomes the tail, which points at the speaker. */
function spikes(body: Body, count: number, valley: number, tip: Point, isHollow: boolean) {
  const points = evenAngles(count).map((turn, index) =>
    pointAt(body, turn, spikeLengths[index % spikeLengths.length]),
  )
  const nearest = points.reduce(
    (best, point, index) => (distance(point, tip) < distance(points[best], tip) ? index : best),
    0,
  )
  points[nearest] = tip
  const valleys = evenAngles(count).map((turn) => pointAt(body, turn + Math.PI / count, valley))
  if (!isHollow) return polygon(points.flatMap((point, index) => [point, valleys[index]]))
  const arcs = valleys.map(
    (valley, index) => `Q${coordinates(valley)} ${coordinates(points[(index + 1) % count])}`,
  )
  return `M${coordinates(points[0])}${arcs.join('')}Z`
}

/** Returns a rounded box with small teeth along its edge. */
function teeth(body: Body): Point[] {
  const line = roundedBox(body, Math.min(body.x, body.y) * 0.5)
  const length = lengthOf(line)
  const count = 2 * Math.max(8, Math.round(length / 14))
  return Array.from({ length: count }, (_, index) => {
    const point = pointAlong(line, (index / count) * length)
    return index % 2 ? between(point, body.centre, 5 / distance(point, body.centre)) : point
  })
}

const circle = ({ x, y }: Point, radius: number) => {
  const r = radius.toFixed(1)
  return `M${coordinates({ x: x - radius, y })}a${r} ${r} 0 1 0 ${(2 * radius).toFixed(1)} 0a${r} ${r} 0 1 0 ${(-2 * radius).toFixed(1)} 0Z`
}

/** Draws a thought bubble: a cloud, and two small circles between it and the person who thinks. */
function cloud(body: Body, tip: Point) {
  const count = Math.max(8, Math.min(14, Math.round((body.x + body.y) / 9)))
  const points = evenAngles(count).map((turn) => pointAt(body, turn + 0.2, 0.88))
  const bulges = points.map((point, index) => {
    const next = points[(index + 1) % count]
    const radius = (distance(point, next) * 0.56).toFixed(1)
    return `A${radius} ${radius} 0 0 1 ${coordinates(next)}`
  })
  const edge = startTowards(points, body.centre, tip)[0]
  const size = Math.min(distance(edge, tip), body.x, body.y)
  const rising = [circle(between(edge, tip, 0.55), size * 0.17), circle(between(edge, tip, 0.92), size * 0.1)]
  return `M${coordinates(points[0])}${bulges.join('')}Z${rising.join('')}`
}

/** Returns the outline of a bubble as an SVG path. `width` and `height` are pixels, and include the tail. */
export function bubbleOutline(shape: BubbleShape, tail: BubbleTail, width: number, height: number) {
  const { top, right, bottom, left } = marginsOf(tail)
  const body = {
    centre: { x: (width * (100 + left - right)) / 200, y: (height * (100 + top - bottom)) / 200 },
    x: (width * (100 - left - right)) / 200,
    y: (height * (100 - top - bottom)) / 200,
  }
  const { root, tip: end } = tails[tail] ?? tails['bottom-left']
  const aim = { x: body.centre.x + root.x * body.x, y: body.centre.y + root.y * body.y }
  /** Limits how far the tail leans to the side: in a wide and flat bubble it would become too thin to see. */
  const slant = Math.abs(end.y * height - aim.y) * (Math.abs(root.x) < 1 ? 0.9 : Infinity)
  const tip = {
    x: Math.min(Math.max(end.x * width, aim.x - slant), aim.x + slant),
    y: end.y * height,
  }
  const draw: Record<BubbleShape, () => string> = {
    round: () => withTail(roundedBox(body, Math.min(body.x, body.y) * 0.62), body, aim, tip),
    oval: () =>
      withTail(
        evenAngles(64).map((turn) => pointAt(body, turn)),
        body,
        aim,
        tip,
      ),
    rect: () => withTail(roundedBox(body, 0), body, aim, tip),
    explosion: () => spikes(body, 13, 0.62, tip, true),
    zigzag: () => withTail(teeth(body), body, aim, tip),
    thought: () => cloud(body, tip),
    shout: () => spikes(body, 24, 0.74, tip, false),
  }
  return (draw[shape] ?? draw.round)()
}
