import type { FrameLine, PageFrame, Sides, StoredPageFrame } from '@/api/records/comics'
import { parseRecord } from '@/api/replies'

export const FRAME_STYLES: Record<string, string> = {
  single: '单线',
  double: '双线',
  white_gutter: '白缝',
  round: '圆角格',
  rough: '手绘线',
  shadow: '投影线',
}

/** Pages that were framed with an earlier version may have these styles. Each is replaced by a current one. */
const LEGACY_FRAME_STYLES: Record<string, string> = {
  ...Object.fromEntries(
    [
      'solid',
      'triple',
      'thick_frame',
      'thin_thick',
      'dashed',
      'dotted',
      'zigzag',
      'wave',
      'jagged',
      'corner_deco',
    ].map((style) => [style, 'single']),
  ),
  dashed_double: 'double',
}
export const replaceLegacyStyle = (style = 'single') => LEGACY_FRAME_STYLES[style] ?? style

export const FRAME_LIMITS = {
  width: { min: 1, max: 80, step: 1 },
  rotate: { min: -15, max: 15, step: 0.5 },
  slant: { min: -15, max: 15, step: 1 },
  inset: { min: 0, max: 0.25 },
}

export const defaultLine: FrameLine = { style: 'single', color: '#1a1a1a', width: 2 }

export const onAllSides = <T>(make: (side: keyof Sides<T>) => T): Sides<T> => ({
  top: make('top'),
  right: make('right'),
  bottom: make('bottom'),
  left: make('left'),
})
export const emptyFrame = (): PageFrame => ({
  rotate: 0,
  inset: onAllSides(() => 0),
  edges: onAllSides(() => null),
  gutters: [],
  gutter_slant: 0,
})

type StoredLine = Partial<FrameLine> | null | undefined
const normalizeLine = (stored: StoredLine) =>
  stored ? ({ ...stored, style: replaceLegacyStyle(stored.style) } as FrameLine) : null

/**
 * Fills in the missing fields of a stored frame. Older frames have a single style, which is copied to all four edges.
 */
export function normalizePageFrame(frame: unknown): PageFrame | null {
  const stored: StoredPageFrame | undefined = parseRecord(frame)
  if (!stored) return null
  const empty = emptyFrame()
  const { rotate, inset, edges, gutters, gutter_slant, style, color, width } = stored
  const legacyLine = !edges && style ? { style, color: color || '#1a1a1a', width: width || 2 } : null
  return {
    rotate: rotate || 0,
    inset: { ...empty.inset, ...inset },
    edges: onAllSides((side) => normalizeLine(legacyLine ?? edges?.[side])),
    gutters: legacyLine || !Array.isArray(gutters) ? [] : gutters.map(normalizeLine),
    gutter_slant: gutter_slant || 0,
  }
}

export const hasLines = ({ edges, gutters }: PageFrame) => [...Object.values(edges), ...gutters].some(Boolean)
