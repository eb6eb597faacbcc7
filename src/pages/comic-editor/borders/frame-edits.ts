import type { FrameLine, PageFrame, Sides } from '@/api/records/comics'
import { clampNumber } from '../clamp-number'
import { currentStyle, FRAME_LIMITS, hasLines, onAllSides, usualLine } from './page-frame'

/** What every line is drawn with. */
export const penLineStyle = ({ style, color, width }: FrameLine): FrameLine => ({
  style: currentStyle(style || undefined),
  color: color || usualLine.color,
  width: clampNumber(width || usualLine.width, FRAME_LIMITS.width.min, FRAME_LIMITS.width.max),
})

/** The pen that a frame was drawn with. */
export function penOf(frame: PageFrame | null): FrameLine {
  const lines = frame ? [...Object.values(frame.edges), ...frame.gutters] : []
  return penLineStyle({ ...usualLine, ...lines.find(Boolean) })
}

const anew = (pen: FrameLine, count: number) => Array.from({ length: count }, () => ({ ...pen }))
const none = (count: number) => Array.from({ length: count }, () => null)

/** All lines look alike. A frame without any gets them all. */
export const redrawn = (frame: PageFrame, pen: FrameLine, gutters: number): PageFrame =>
  hasLines(frame)
    ? {
        ...frame,
        edges: onAllSides((side) => frame.edges[side] && { ...pen }),
        gutters: frame.gutters.map((line) => line && { ...pen }),
      }
    : { ...frame, edges: onAllSides(() => ({ ...pen })), gutters: anew(pen, gutters) }

export const withOuterLines = (frame: PageFrame, pen: FrameLine, gutters: number): PageFrame => ({
  ...frame,
  edges: onAllSides(() => ({ ...pen })),
  gutters: none(gutters),
})
export const withInnerLines = (frame: PageFrame, pen: FrameLine, gutters: number): PageFrame => ({
  ...frame,
  edges: onAllSides(() => null),
  gutters: anew(pen, gutters),
})

export const withEdgeToggled = (frame: PageFrame, side: keyof Sides<unknown>, pen: FrameLine): PageFrame => ({
  ...frame,
  edges: { ...frame.edges, [side]: frame.edges[side] ? null : { ...pen } },
})
export function withGutterToggled(frame: PageFrame, place: number, pen: FrameLine): PageFrame {
  const gutters = [...frame.gutters, ...none(Math.max(0, place + 1 - frame.gutters.length))]
  gutters[place] = gutters[place] ? null : { ...pen }
  return { ...frame, gutters }
}
