import type { BubbleShape, BubbleTail } from './text-layer'

interface Point {
  x: number
  y: number
}

/**
 * How far the body of a speech bubble stays away from the edges of the drawing, in percent of the drawing's size. The
 * tail of the bubble is drawn in this space.
 */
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
 * `relativeBase` is the point where the tail leaves the bubble's body. It is relative to the centre of the body: -1
 * and 1 are the edges. `tip` is the end of the tail, as fractions of the whole drawing, from its top left corner.
 */
const tails: Record<BubbleTail, { relativeBase: Point; tip: Point }> = {
  'bottom-left': { relativeBase: { x: -0.5, y: 1 }, tip: { x: 0.07, y: 0.97 } },
  bottom: { relativeBase: { x: 0, y: 1 }, tip: { x: 0.42, y: 0.97 } },
  'bottom-right': { relativeBase: { x: 0.5, y: 1 }, tip: { x: 0.93, y: 0.97 } },
  'top-left': { relativeBase: { x: -0.5, y: -1 }, tip: { x: 0.07, y: 0.03 } },
  top: { relativeBase: { x: 0, y: -1 }, tip: { x: 0.58, y: 0.03 } },
  'top-right': { relativeBase: { x: 0.5, y: -1 }, tip: { x: 0.93, y: 0.03 } },
  left: { relativeBase: { x: -1, y: 0.1 }, tip: { x: 0.02, y: 0.68 } },
  right: { relativeBase: { x: 1, y: 0.1 }, tip: { x: 0.98, y: 0.68 } },
}

interface Body {
  centre: Point
  halfWidth: number
  halfHeight: number
}

/**
 * Returns the point at an angle on the ellipse that fills the bubble's body (the bubble without its tail). A `reach`
 * below 1 moves the point towards the centre.
 */
const pointAt = ({ centre, halfWidth, halfHeight }: Body, angle: number, reach = 1): Point => ({
  x: centre.x + Math.cos(angle) * halfWidth * reach,
  y: centre.y + Math.sin(angle) * halfHeight * reach,
})
const evenAngles = (count: number) =>
  Array.from({ length: count }, (_, index) => (index / count) * 2 * Math.PI)

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y)
const between = (one: Point, other: Point, fraction: number): Point => ({
  x: one.x + (other.x - one.x) * fraction,
  y: one.y + (other.y - one.y) * fraction,
})

const coordinates = ({ x, y }: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`
const polygon = (points: Point[]) => `M${points.map(coordinates).join('L')}Z`

function roundedBox({ centre, halfWidth, halfHeight }: Body, radius: number): Point[] {
  const corners = [
    { x: 1, y: 1 },
    { x: -1, y: 1 },
    { x: -1, y: -1 },
    { x: 1, y: -1 },
  ]
  const steps = radius ? 8 : 0
  return corners.flatMap((cornerSigns, corner) =>
    Array.from({ length: steps + 1 }, (_, step) => {
      const angle = ((corner + (steps && step / steps)) * Math.PI) / 2
      return {
        x: centre.x + cornerSigns.x * (halfWidth - radius) + Math.cos(angle) * radius,
        y: centre.y + cornerSigns.y * (halfHeight - radius) + Math.sin(angle) * radius,
      }
    }),
  )
}

const lengthOf = (line: Point[]) =>
  line.reduce((sum, point, index) => sum + distance(point, line[(index + 1) % line.length]), 0)

/** Returns the point that is reached by following a closed line for `remainingLength` pixels from its first point. */
function pointAlong(line: Point[], remainingLength: number): Point {
  for (let index = 0; ; index = (index + 1) % line.length) {
    const [from, to] = [line[index], line[(index + 1) % line.length]]
    const length = distance(from, to)
    if (remainingLength <= length) return length ? between(from, to, remainingLength / length) : from
    remainingLength -= length
  }
}

/**
 * Reorders the points of a bubble's outline (`line`), so that they begin where the tail is attached. This is where a
 * straight line from `centre` towards `target` crosses the outline.
 */
function startTowards(line: Point[], centre: Point, target: Point): Point[] {
  const crossProduct = (point: Point) =>
    (target.x - centre.x) * (point.y - centre.y) - (target.y - centre.y) * (point.x - centre.x)
  const isAhead = (point: Point) =>
    (target.x - centre.x) * (point.x - centre.x) + (target.y - centre.y) * (point.y - centre.y) > 0
  const index = line.findIndex((from, index) => {
    const to = line[(index + 1) % line.length]
    return isAhead(between(from, to, 0.5)) && crossProduct(from) < 0 !== crossProduct(to) < 0
  })
  const [from, to] = [line[index], line[(index + 1) % line.length]]
  const crossing = between(from, to, crossProduct(from) / (crossProduct(from) - crossProduct(to)))
  return [crossing, ...line.slice(index + 1), ...line.slice(0, index + 1)]
}

/**
 * Returns the outline of a speech bubble with a curved tail. `line` is the outline without the tail, `tip` the tail's
 * end.
 */
function drawWithTail(line: Point[], body: Body, basePoint: Point, tip: Point) {
  const outlineFromBase = startTowards(line, body.centre, basePoint)
  const halfBaseWidth = Math.min(Math.max(Math.min(body.halfWidth, body.halfHeight) * 0.3, 3), 11)
  const outlineLength = lengthOf(outlineFromBase)
  const [begin, end] = [
    pointAlong(outlineFromBase, halfBaseWidth),
    pointAlong(outlineFromBase, outlineLength - halfBaseWidth),
  ]
  let walkedLength = 0
  const bodyPoints = outlineFromBase.filter((point, index) => {
    walkedLength += index ? distance(outlineFromBase[index - 1], point) : 0
    return walkedLength > halfBaseWidth && walkedLength < outlineLength - halfBaseWidth
  })
  /** The tail is curved, so both of its sides bend in the same direction. */
  const bend = { x: (tip.y - outlineFromBase[0].y) * 0.2, y: (outlineFromBase[0].x - tip.x) * 0.2 }
  const bendDirection = tip.x < body.centre.x === tip.y > body.centre.y ? -1 : 1
  const controlPoint = (from: Point) => {
    const middle = between(from, tip, 0.5)
    return { x: middle.x + bend.x * bendDirection, y: middle.y + bend.y * bendDirection }
  }
  return `M${[begin, ...bodyPoints, end].map(coordinates).join('L')}Q${coordinates(controlPoint(end))} ${coordinates(tip)}Q${coordinates(controlPoint(begin))} ${coordinates(begin)}Z`
}

/** The lengths of the spikes look random. They are fixed, so that a bubble looks the same each time it is drawn. */
const spikeLengths = [1, 0.86, 0.97, 0.82, 0.93, 1, 0.84, 0.95]

/** Draws a bubble with spikes. The spike nearest to `tip` becomes the tail, which points at the speaker. */
function drawSpikes(body: Body, count: number, valleyReach: number, tip: Point, hasCurvedEdges: boolean) {
  const points = evenAngles(count).map((angle, index) =>
    pointAt(body, angle, spikeLengths[index % spikeLengths.length]),
  )
  const nearestIndex = points.reduce(
    (best, point, index) => (distance(point, tip) < distance(points[best], tip) ? index : best),
    0,
  )
  points[nearestIndex] = tip
  const valleys = evenAngles(count).map((angle) => pointAt(body, angle + Math.PI / count, valleyReach))
  if (!hasCurvedEdges) return polygon(points.flatMap((point, index) => [point, valleys[index]]))
  const arcs = valleys.map(
    (valley, index) => `Q${coordinates(valley)} ${coordinates(points[(index + 1) % count])}`,
  )
  return `M${coordinates(points[0])}${arcs.join('')}Z`
}

/** Returns a rounded box with small teeth along its edge. */
function toothedBox(body: Body): Point[] {
  const line = roundedBox(body, Math.min(body.halfWidth, body.halfHeight) * 0.5)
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
function drawCloud(body: Body, tip: Point) {
  const count = Math.max(8, Math.min(14, Math.round((body.halfWidth + body.halfHeight) / 9)))
  const points = evenAngles(count).map((angle) => pointAt(body, angle + 0.2, 0.88))
  const bulges = points.map((point, index) => {
    const next = points[(index + 1) % count]
    const radius = (distance(point, next) * 0.56).toFixed(1)
    return `A${radius} ${radius} 0 0 1 ${coordinates(next)}`
  })
  const edgePoint = startTowards(points, body.centre, tip)[0]
  const circleScale = Math.min(distance(edgePoint, tip), body.halfWidth, body.halfHeight)
  const smallCircles = [
    circle(between(edgePoint, tip, 0.55), circleScale * 0.17),
    circle(between(edgePoint, tip, 0.92), circleScale * 0.1),
  ]
  return `M${coordinates(points[0])}${bulges.join('')}Z${smallCircles.join('')}`
}

/** Returns the outline of a bubble as an SVG path. `width` and `height` are pixels, and include the tail. */
export function bubbleOutline(shape: BubbleShape, tail: BubbleTail, width: number, height: number) {
  const { top, right, bottom, left } = marginsOf(tail)
  const body: Body = {
    centre: { x: (width * (100 + left - right)) / 200, y: (height * (100 + top - bottom)) / 200 },
    halfWidth: (width * (100 - left - right)) / 200,
    halfHeight: (height * (100 - top - bottom)) / 200,
  }
  const { relativeBase, tip: relativeTip } = tails[tail] ?? tails['bottom-left']
  const basePoint = {
    x: body.centre.x + relativeBase.x * body.halfWidth,
    y: body.centre.y + relativeBase.y * body.halfHeight,
  }
  /**
   * Limits how far the tail leans to the side. In a wide and flat bubble, a tail that leans far would be too thin to
   * see.
   */
  const maxSlant =
    Math.abs(relativeTip.y * height - basePoint.y) * (Math.abs(relativeBase.x) < 1 ? 0.9 : Infinity)
  const tip = {
    x: Math.min(Math.max(relativeTip.x * width, basePoint.x - maxSlant), basePoint.x + maxSlant),
    y: relativeTip.y * height,
  }
  const draw: Record<BubbleShape, () => string> = {
    round: () =>
      drawWithTail(roundedBox(body, Math.min(body.halfWidth, body.halfHeight) * 0.62), body, basePoint, tip),
    oval: () =>
      drawWithTail(
        evenAngles(64).map((angle) => pointAt(body, angle)),
        body,
        basePoint,
        tip,
      ),
    rect: () => drawWithTail(roundedBox(body, 0), body, basePoint, tip),
    explosion: () => drawSpikes(body, 13, 0.62, tip, true),
    zigzag: () => drawWithTail(toothedBox(body), body, basePoint, tip),
    thought: () => drawCloud(body, tip),
    shout: () => drawSpikes(body, 24, 0.74, tip, false),
  }
  return (draw[shape] ?? draw.round)()
}
