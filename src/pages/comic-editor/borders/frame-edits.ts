import type { FrameLine, PageFrame, Sides } from '@/api/records/comics'
import { clampNumber } from '../clamp-number'
import { replaceLegacyStyle, FRAME_LIMITS, hasLines, onAllSides, defaultLine } from './page-frame'

/** Completes the style of a line: adds missing values, replaces old styles and limits the width. */
export const completeLineStyle = ({ style, color, width }: FrameLine): FrameLine => ({
  style: replaceLegacyStyle(style || undefined),
  color: color || defaultLine.color,
  width: clampNumber(width || defaultLine.width, FRAME_LIMITS.width.min, FRAME_LIMITS.width.max),
})

/** Returns the style of the frame's lines, which is the same for all of them. */
export function lineStyleOf(frame: PageFrame | null): FrameLine {
  const lines = frame ? [...Object.values(frame.edges), ...frame.gutters] : []
  return completeLineStyle({ ...defaultLine, ...lines.find(Boolean) })
}

const copiesOf = (lineStyle: FrameLine, count: number) =>
  Array.from({ length: count }, () => ({ ...lineStyle }))
const noLines = (count: number) => Array.from({ length: count }, () => null)

/**
 * Gives all lines of a frame the same style. A frame without lines gets lines on all sides and between all slots.
 */
export const withLineStyle = (frame: PageFrame, lineStyle: FrameLine, gutterCount: number): PageFrame =>
  hasLines(frame)
    ? {
        ...frame,
        edges: onAllSides((side) => frame.edges[side] && { ...lineStyle }),
        gutters: frame.gutters.map((line) => line && { ...lineStyle }),
      }
    : { ...frame, edges: onAllSides(() => ({ ...lineStyle })), gutters: copiesOf(lineStyle, gutterCount) }

/**
 * Returns the frame with lines on all four sides, and none between the slots. `gutterCount` is the number of places
 * between slots that could have a line.
 */
export const withOuterLines = (frame: PageFrame, lineStyle: FrameLine, gutterCount: number): PageFrame => ({
  ...frame,
  edges: onAllSides(() => ({ ...lineStyle })),
  gutters: noLines(gutterCount),
})
export const withInnerLines = (frame: PageFrame, lineStyle: FrameLine, gutterCount: number): PageFrame => ({
  ...frame,
  edges: onAllSides(() => null),
  gutters: copiesOf(lineStyle, gutterCount),
})

export const withEdgeToggled = (
  frame: PageFrame,
  side: keyof Sides<unknown>,
  lineStyle: FrameLine,
): PageFrame => ({
  ...frame,
  edges: { ...frame.edges, [side]: frame.edges[side] ? null : { ...lineStyle } },
})
export function withGutterToggled(frame: PageFrame, index: number, lineStyle: FrameLine): PageFrame {
  const gutters = [...frame.gutters, ...noLines(Math.max(0, index + 1 - frame.gutters.length))]
  gutters[index] = gutters[index] ? null : { ...lineStyle }
  return { ...frame, gutters }
}
