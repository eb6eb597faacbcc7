import type { FrameLine, PageFrame, Sides } from '@/api/records/comics'
import type { PageSlot } from '../canvas/slots'
import { clampNumber } from '../clamp-number'
import { isVertical, type GutterLine } from './gutters'
import { FRAME_LIMITS } from './page-frame'

/** A line as a coloured rectangle. The numbers are percentages of the page's width and height. */
export interface LineBox {
  left: number
  top: number
  width: number
  height: number
  color: string
}
/** The page's width and height in pixels, as the service draws it. */
const pageSizePx = { width: 768, height: 1344 }

const clampedWidth = ({ width }: FrameLine) =>
  clampNumber(width || 2, FRAME_LIMITS.width.min, FRAME_LIMITS.width.max)

/**
 * Some styles consist of two lines. Returns the distance between them in pixels of the page, and the thickness of the
 * second one relative to the first. Returns null for a single line.
 */
export function pairedLineGeometry(line: FrameLine): { offset: number; scale: number } | null {
  const distancePx = 1.2 * clampedWidth(line)
  if (line.style === 'double') return { offset: clampNumber(distancePx, 2, 96), scale: 0.55 }
  if (line.style === 'white_gutter') return { offset: clampNumber(distancePx, 5, 120), scale: 1 }
  return null
}

interface Segment {
  vertical: boolean
  /** The x of a vertical line, or the y of a horizontal one, as a fraction of the page. */
  at: number
  from: number
  length: number
}

function lineBoxes(line: FrameLine, { vertical, at, from, length }: Segment, scale = 1): LineBox[] {
  if (length <= 0) return []
  const thickness = (clampedWidth(line) * scale) / (vertical ? pageSizePx.width : pageSizePx.height)
  const [left, top, width, height] = vertical
    ? [at - thickness / 2, from, thickness, length]
    : [from, at - thickness / 2, length, thickness]
  const color = line.color || '#1a1a1a'
  return [{ left: left * 100, top: top * 100, width: width * 100, height: height * 100, color }]
}

const shifted = (segment: Segment, pixels: number): Segment => ({
  ...segment,
  at: segment.at + pixels / (segment.vertical ? pageSizePx.width : pageSizePx.height),
})

function edgeBoxes({ x, y, w, h }: PageSlot, { inset, edges }: PageFrame): LineBox[] {
  const insetOf = (side: keyof Sides<number>) =>
    clampNumber(inset[side], FRAME_LIMITS.inset.min, FRAME_LIMITS.inset.max)
  const [left, right] = [x + w * insetOf('left'), x + w * (1 - insetOf('right'))]
  const [top, bottom] = [y + h * insetOf('top'), y + h * (1 - insetOf('bottom'))]
  if (right <= left || bottom <= top) return []

  const horizontalSegment = (at: number) => ({ vertical: false, at, from: left, length: right - left })
  const verticalSegment = (at: number) => ({ vertical: true, at, from: top, length: bottom - top })
  /**
   * Returns the line on one side of a picture. Some styles consist of two lines: the second one is closer to the
   * middle of the picture.
   */
  const boxesOfEdge = (line: FrameLine | null, segment: Segment, inwards: 1 | -1) => {
    if (!line) return []
    const pair = pairedLineGeometry(line)
    const second = pair ? lineBoxes(line, shifted(segment, inwards * pair.offset), pair.scale) : []
    return [...lineBoxes(line, segment), ...second]
  }
  return [
    ...boxesOfEdge(edges.top, horizontalSegment(top), 1),
    ...boxesOfEdge(edges.bottom, horizontalSegment(bottom), -1),
    ...boxesOfEdge(edges.left, verticalSegment(left), 1),
    ...boxesOfEdge(edges.right, verticalSegment(right), -1),
  ]
}

function gutterBoxes(line: FrameLine, gutter: GutterLine): LineBox[] {
  const { x1, y1, x2, y2 } = gutter
  const segment = isVertical(gutter)
    ? { vertical: true, at: x1, from: y1, length: y2 - y1 }
    : { vertical: false, at: y1, from: x1, length: x2 - x1 }
  const pair = pairedLineGeometry(line)
  if (!pair) return lineBoxes(line, segment)
  return [
    ...lineBoxes(line, shifted(segment, -pair.offset / 2)),
    ...lineBoxes(line, shifted(segment, pair.offset / 2), pair.scale),
  ]
}

/**
 * A page is divided into slots, each for one shot (a picture of the comic). Returns the lines around the slots that
 * have a shot, and the lines between slots. They are a simple preview: slanted, rough and round lines are only drawn
 * by the service.
 */
export function buildFrameLines(
  frame: PageFrame | null,
  slots: PageSlot[],
  gutters: GutterLine[],
): LineBox[] {
  if (!frame) return []
  return [
    ...slots.filter(({ shot }) => shot).flatMap((slot) => edgeBoxes(slot, frame)),
    ...gutters.flatMap((gutter, index) => {
      const line = frame.gutters[index]
      return line ? gutterBoxes(line, gutter) : []
    }),
  ]
}
