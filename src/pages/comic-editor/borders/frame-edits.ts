import type { FrameLine, PageFrame, Sides } from '@/api/records/comics'
import { clampNumber } from '../clamp-number'
import { replaceLegacyStyle, FRAME_LIMITS, hasLines, onAllSides, defaultLine } from './page-frame'

export const penLineStyle = ({ style, color, width }: FrameLine): FrameLine => ({
  style: replaceLegacyStyle(style || undefined),
  color: color || defaultLine.color,
  width: clampNumber(width || defaultLine.width, FRAME_LIMITS.width.min, FRAME_LIMITS.width.max),
})

/** Returns the style of the lines around and between the pictures of a page. All of them have the same style. */
export function lineStyleOf(frame: PageFrame | null): FrameLine {
  const lines = frame ? [...Object.values(frame.edges), ...frame.gutters] : []
  return penLineStyle({ ...defaultLine, ...lines.find(Boolean) })
}

const copiesOf = (lineStyle: FrameLine, count: number) =>
  Array.from({ length: count }, () => ({ ...lineStyle }))
const noLines = (count: number) => Array.from({ length: count }, () => null)

/**
 * Gives the same style to all lines around and between the pictures of a page. If the page has no lines, it gets them
 * in all these places.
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
 * Removes the lines in the gaps between the pictures (`gutters`), and draws a border around each picture instead
 * (`edges`).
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
