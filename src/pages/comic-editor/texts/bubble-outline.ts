import type { BubbleShape, BubbleTail } from './text-layer'

interface Point {
  x: number
  y: number
}

/** In percent of the bubble's box: what its body leaves free for the tail. */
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

/** Where the tail leaves the body, in halves of its size from the centre, and where it ends, in parts of the box. */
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
  /** Half its width and half its height. */
  x: number
  y: number
}

/** At an angle from the centre, as a part of the way to an ellipse around the body. */
const around = ({ centre, x, y }: Body, turn: number, reach = 1): Point => ({
  x: centre.x + Math.cos(turn) * x * reach,
  y: centre.y + Math.sin(turn) * y * reach,
})
const turns = (count: number) => Array.from({ length: count }, (_, place) => (place / count) * 2 * Math.PI)

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)
const between = (one: Point, other: Point, part: number): Point => ({
  x: one.x + (other.x - one.x) * part,
  y: one.y + (other.y - one.y) * part,
})

const write = ({ x, y }: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`
const lines = (points: Point[]) => `M${points.map(write).join('L')}Z`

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
  line.reduce((sum, point, place) => sum + distance(point, line[(place + 1) % line.length]), 0)

/** Where a way along the closed line ends that begins at its first point. */
function walk(line: Point[], way: number): Point {
  for (let place = 0; ; place = (place + 1) % line.length) {
    const [from, to] = [line[place], line[(place + 1) % line.length]]
    const length = distance(from, to)
    if (way <= length) return length ? between(from, to, way / length) : from
    way -= length
  }
}

/** The closed line beginning where the way from the centre to a point crosses it. */
function beginAt(line: Point[], centre: Point, tip: Point): Point[] {
  const side = (point: Point) =>
    (tip.x - centre.x) * (point.y - centre.y) - (tip.y - centre.y) * (point.x - centre.x)
  const isAhead = (point: Point) =>
    (tip.x - centre.x) * (point.x - centre.x) + (tip.y - centre.y) * (point.y - centre.y) > 0
  const place = line.findIndex((from, place) => {
    const to = line[(place + 1) % line.length]
    return isAhead(between(from, to, 0.5)) && side(from) < 0 !== side(to) < 0
  })
  const [from, to] = [line[place], line[(place + 1) % line.length]]
  const crossing = between(from, to, side(from) / (side(from) - side(to)))
  return [crossing, ...line.slice(place + 1), ...line.slice(0, place + 1)]
}

/** A smooth body whose line runs out into a curved tail, as a pen draws it. */
function withTail(line: Point[], body: Body, aim: Point, tip: Point) {
  const root = beginAt(line, body.centre, aim)
  const width = Math.min(Math.max(Math.min(body.x, body.y) * 0.3, 3), 11)
  const length = lengthOf(root)
  const [begin, end] = [walk(root, width), walk(root, length - width)]
  let way = 0
  const rest = root.filter((point, place) => {
    way += place ? distance(root[place - 1], point) : 0
    return way > width && way < length - width
  })
  /** Both sides of the tail bend the same way. */
  const bend = { x: (tip.y - root[0].y) * 0.2, y: (root[0].x - tip.x) * 0.2 }
  const turn = tip.x < body.centre.x === tip.y > body.centre.y ? -1 : 1
  const bent = (from: Point) => {
    const middle = between(from, tip, 0.5)
    return { x: middle.x + bend.x * turn, y: middle.y + bend.y * turn }
  }
  return `M${[begin, ...rest, end].map(write).join('L')}Q${write(bent(end))} ${write(tip)}Q${write(bent(begin))} ${write(begin)}Z`
}

/** Spikes are never alike, yet the same each time the bubble is drawn. */
const lengths = [1, 0.86, 0.97, 0.82, 0.93, 1, 0.84, 0.95]

/** The spike that points at whoever speaks is the tail. */
function spikes(body: Body, count: number, valley: number, tip: Point, isHollow: boolean) {
  const points = turns(count).map((turn, place) => around(body, turn, lengths[place % lengths.length]))
  const nearest = points.reduce(
    (best, point, place) => (distance(point, tip) < distance(points[best], tip) ? place : best),
    0,
  )
  points[nearest] = tip
  const valleys = turns(count).map((turn) => around(body, turn + Math.PI / count, valley))
  if (!isHollow) return lines(points.flatMap((point, place) => [point, valleys[place]]))
  const arcs = valleys.map((valley, place) => `Q${write(valley)} ${write(points[(place + 1) % count])}`)
  return `M${write(points[0])}${arcs.join('')}Z`
}

/** Small teeth along a rounded box. */
function teeth(body: Body): Point[] {
  const line = roundedBox(body, Math.min(body.x, body.y) * 0.5)
  const length = lengthOf(line)
  const count = 2 * Math.max(8, Math.round(length / 14))
  return Array.from({ length: count }, (_, place) => {
    const point = walk(line, (place / count) * length)
    return place % 2 ? between(point, body.centre, 5 / distance(point, body.centre)) : point
  })
}

const circle = ({ x, y }: Point, radius: number) => {
  const r = radius.toFixed(1)
  return `M${write({ x: x - radius, y })}a${r} ${r} 0 1 0 ${(2 * radius).toFixed(1)} 0a${r} ${r} 0 1 0 ${(-2 * radius).toFixed(1)} 0Z`
}

/** A cloud; what it thinks rises from small ones. */
function cloud(body: Body, tip: Point) {
  const count = Math.max(8, Math.min(14, Math.round((body.x + body.y) / 9)))
  const points = turns(count).map((turn) => around(body, turn + 0.2, 0.88))
  const bulges = points.map((point, place) => {
    const next = points[(place + 1) % count]
    const radius = (distance(point, next) * 0.56).toFixed(1)
    return `A${radius} ${radius} 0 0 1 ${write(next)}`
  })
  const edge = beginAt(points, body.centre, tip)[0]
  const size = Math.min(distance(edge, tip), body.x, body.y)
  const rising = [circle(between(edge, tip, 0.55), size * 0.17), circle(between(edge, tip, 0.92), size * 0.1)]
  return `M${write(points[0])}${bulges.join('')}Z${rising.join('')}`
}

/** The line around a bubble of this size, in pixels, as the path of an SVG. */
export function bubbleOutline(shape: BubbleShape, tail: BubbleTail, width: number, height: number) {
  const { top, right, bottom, left } = marginsOf(tail)
  const body = {
    centre: { x: (width * (100 + left - right)) / 200, y: (height * (100 + top - bottom)) / 200 },
    x: (width * (100 - left - right)) / 200,
    y: (height * (100 - top - bottom)) / 200,
  }
  const { root, tip: end } = tails[tail] ?? tails['bottom-left']
  const aim = { x: body.centre.x + root.x * body.x, y: body.centre.y + root.y * body.y }
  /** A tail that had to cross half the box would be a sliver. */
  const slant = Math.abs(end.y * height - aim.y) * (Math.abs(root.x) < 1 ? 0.9 : Infinity)
  const tip = {
    x: Math.min(Math.max(end.x * width, aim.x - slant), aim.x + slant),
    y: end.y * height,
  }
  const draw: Record<BubbleShape, () => string> = {
    round: () => withTail(roundedBox(body, Math.min(body.x, body.y) * 0.62), body, aim, tip),
    oval: () =>
      withTail(
        turns(64).map((turn) => around(body, turn)),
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
