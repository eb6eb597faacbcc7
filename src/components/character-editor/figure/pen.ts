export const ACCENT = '#FF6B35'
export const fadedAccent = (opacity: number) => `rgba(255,107,53,${opacity})`

type Point = [x: number, y: number]

/**
 * Returns short drawing functions. Each one combines several calls of the canvas, such as setting a colour and
 * filling a path with it.
 */
export function penOn(context: CanvasRenderingContext2D) {
  function stroke(color: string, width?: number) {
    context.strokeStyle = color
    if (width !== undefined) context.lineWidth = width
    context.stroke()
  }
  function fill(color: string) {
    context.fillStyle = color
    context.fill()
  }
  function linePath(...[first, ...others]: Point[]) {
    context.beginPath()
    context.moveTo(...first!)
    others.forEach((point) => context.lineTo(...point))
  }
  function ellipsePath(
    x: number,
    y: number,
    radiusX: number,
    radiusY: number,
    rotation = 0,
    startAngle = 0,
    endAngle = 2 * Math.PI,
  ) {
    context.beginPath()
    context.ellipse(x, y, radiusX, radiusY, rotation, startAngle, endAngle)
  }
  /** Creates the path of a curve between two points. It bends towards a third point without reaching it. */
  function curvePath(from: Point, towards: Point, to: Point) {
    context.beginPath()
    context.moveTo(...from)
    context.quadraticCurveTo(...towards, ...to)
  }
  return { context, stroke, fill, linePath, ellipsePath, curvePath }
}
export type Pen = ReturnType<typeof penOn>

export function roundedRectPath(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  w: number,
  h: number,
  r: number,
) {
  context.beginPath()
  context.moveTo(x + r, y)
  context.lineTo(x + w - r, y)
  context.quadraticCurveTo(x + w, y, x + w, y + r)
  context.lineTo(x + w, y + h - r)
  context.quadraticCurveTo(x + w, y + h, x + w - r, y + h)
  context.lineTo(x + r, y + h)
  context.quadraticCurveTo(x, y + h, x, y + h - r)
  context.lineTo(x, y + r)
  context.quadraticCurveTo(x, y, x + r, y)
  context.closePath()
}
