import type { FrameLine, PageFrame, Sides } from '@/api/records/comics'
import type { PageSlot } from '../canvas/slots'
import { clampNumber } from '../clamp-number'
import { isUpright, type GutterLine } from './gutters'
import { FRAME_LIMITS } from './page-frame'

/** One line as a coloured box, in percent of the page. */
export interface LineBox {
  left: number
  top: number
  width: number
  height: number
  color: string
}
/** Of the page as the service draws it. */
const pageSize = { across: 768, down: 1344 }

const widthOf = ({ width }: FrameLine) =>
  clampNumber(width || 2, FRAME_LIMITS.width.min, FRAME_LIMITS.width.max)

/** In pixels of the page: how far the second line lies from the first, and how thick it is beside it. */
export function pairedLineGeometry(line: FrameLine): { offset: number; scale: number } | null {
  const wanted = 1.2 * widthOf(line)
  if (line.style === 'double') return { offset: clampNumber(wanted, 2, 96), scale: 0.55 }
  if (line.style === 'white_gutter') return { offset: clampNumber(wanted, 5, 120), scale: 1 }
  return null
}

interface Stretch {
  upright: boolean
  /** Where it lies across its own direction. */
  at: number
  from: number
  length: number
}

function boxOf(line: FrameLine, { upright, at, from, length }: Stretch, scale = 1): LineBox[] {
  if (length <= 0) return []
  const thick = (widthOf(line) * scale) / (upright ? pageSize.across : pageSize.down)
  const [left, top, width, height] = upright
    ? [at - thick / 2, from, thick, length]
    : [from, at - thick / 2, length, thick]
  const color = line.color || '#1a1a1a'
  return [{ left: left * 100, top: top * 100, width: width * 100, height: height * 100, color }]
}

const shifted = (stretch: Stretch, pixels: number): Stretch => ({
  ...stretch,
  at: stretch.at + pixels / (stretch.upright ? pageSize.across : pageSize.down),
})

function edgesOf({ x, y, w, h }: PageSlot, { inset, edges }: PageFrame): LineBox[] {
  const part = (side: keyof Sides<number>) =>
    clampNumber(inset[side], FRAME_LIMITS.inset.min, FRAME_LIMITS.inset.max)
  const [left, right] = [x + w * part('left'), x + w * (1 - part('right'))]
  const [top, bottom] = [y + h * part('top'), y + h * (1 - part('bottom'))]
  if (right <= left || bottom <= top) return []

  const level = (at: number) => ({ upright: false, at, from: left, length: right - left })
  const upright = (at: number) => ({ upright: true, at, from: top, length: bottom - top })
  /** The second line of a pair lies further inside. */
  const draw = (line: FrameLine | null, stretch: Stretch, inwards: 1 | -1) => {
    if (!line) return []
    const pair = pairedLineGeometry(line)
    const second = pair ? boxOf(line, shifted(stretch, inwards * pair.offset), pair.scale) : []
    return [...boxOf(line, stretch), ...second]
  }
  return [
    ...draw(edges.top, level(top), 1),
    ...draw(edges.bottom, level(bottom), -1),
    ...draw(edges.left, upright(left), 1),
    ...draw(edges.right, upright(right), -1),
  ]
}

function gutterOf(line: FrameLine, gutter: GutterLine): LineBox[] {
  const { x1, y1, x2, y2 } = gutter
  const stretch = isUpright(gutter)
    ? { upright: true, at: x1, from: y1, length: y2 - y1 }
    : { upright: false, at: y1, from: x1, length: x2 - x1 }
  const pair = pairedLineGeometry(line)
  if (!pair) return boxOf(line, stretch)
  return [
    ...boxOf(line, shifted(stretch, -pair.offset / 2)),
    ...boxOf(line, shifted(stretch, pair.offset / 2), pair.scale),
  ]
}

/**
 * A plain likeness of the frame, around the slots with a shot and between all of them: what is slanted, rough or round in it only the
 * service draws.
 */
export function buildFrameLines(
  frame: PageFrame | null,
  slots: PageSlot[],
  gutters: GutterLine[],
): LineBox[] {
  if (!frame) return []
  return [
    ...slots.filter(({ shot }) => shot).flatMap((slot) => edgesOf(slot, frame)),
    ...gutters.flatMap((gutter, place) => {
      const line = frame.gutters[place]
      return line ? gutterOf(line, gutter) : []
    }),
  ]
}
