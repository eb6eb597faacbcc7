import type { ComicTextLayer, LayerPosition, LayerShape, LayerStyle } from '@/api/records/comics'
import { numberOr, recordOrEmpty } from '@/api/replies'
import { clampNumber } from '../clamp-number'

export const BUBBLE_SHAPES = {
  round: '圆角矩形',
  oval: '椭圆',
  rect: '矩形',
  explosion: '爆炸框',
  zigzag: '锯齿框',
  thought: '思想气泡',
  shout: '尖角放射',
}
export type BubbleShape = keyof typeof BUBBLE_SHAPES

export const BUBBLE_TAILS = {
  'bottom-left': '下左',
  'bottom-right': '下右',
  bottom: '下中',
  'top-left': '上左',
  'top-right': '上右',
  top: '上中',
  left: '左侧',
  right: '右侧',
}
export type BubbleTail = keyof typeof BUBBLE_TAILS

export const FONT_SIZES = Array.from({ length: 25 }, (_, index) => index + 8)

export const LAYER_LIMITS: Record<keyof LayerPosition, { min: number; max: number; defaultValue: number }> = {
  top: { min: 0, max: 100, defaultValue: 0 },
  left: { min: 0, max: 100, defaultValue: 0 },
  width: { min: 10, max: 90, defaultValue: 30 },
  height: { min: 6, max: 80, defaultValue: 12 },
}
export const maxTextLength = 500

/**
 * A speech bubble or text with all fields of its shape, style and position. The service may leave some out:
 * `normalizeLayer` adds them.
 */
export interface TextLayer extends ComicTextLayer {
  content: string
  shape_json: LayerShape
  style_json: LayerStyle
  position_json: LayerPosition
}

const defaultShape: LayerShape = { type: 'round', arrow: 'bottom-left' }
const defaultStyle: LayerStyle = {
  fontSize: 12,
  color: '#1a1a1a',
  background: '#ffffff',
  borderColor: '#ffffff',
  fontFamily: '',
  fontWeight: 'normal',
}
const defaultPosition: LayerPosition = { top: 20, left: 20, width: 30, height: 12 }

/**
 * Adds missing fields. Numbers that are stored as text are converted, because dragging a bubble calculates with them.
 */
function fillMissingFields<T extends object>(stored: unknown, defaults: T): T {
  const fields = Object.entries({ ...defaults, ...recordOrEmpty(stored) }).map(([name, value]) => {
    const defaultValue = defaults[name as keyof T]
    return [name, typeof defaultValue === 'number' ? numberOr(value, defaultValue) : (value ?? defaultValue)]
  })
  return Object.fromEntries(fields)
}

export const normalizeLayer = (stored: ComicTextLayer): TextLayer => ({
  ...stored,
  content: stored.content ?? '',
  shape_json: fillMissingFields(stored.shape_json, defaultShape),
  style_json: fillMissingFields(stored.style_json, defaultStyle),
  position_json: fillMissingFields(stored.position_json, defaultPosition),
  auto_generated: Boolean(Number(stored.auto_generated ?? 0)),
})

/** Returns a position for a new text or bubble, so that it does not lie exactly on an existing one. */
function freePosition(layers: TextLayer[]): LayerPosition {
  const isFree = ({ top, left }: LayerPosition) =>
    !layers.some(({ position_json: taken }) => taken.top === top && taken.left === left)
  const positions = [0, 1, 2, 3, 4].flatMap((row) =>
    [0, 1].map((column) => ({
      ...defaultPosition,
      top: defaultPosition.top + row * 14,
      left: defaultPosition.left + column * 34,
    })),
  )
  return positions.find(isFree) ?? defaultPosition
}

/**
 * Returns the fields of a new, empty bubble or text. `layers` are the bubbles and texts that are already on the page.
 */
export function newLayer(type: ComicTextLayer['layer_type'], layers: TextLayer[]) {
  const isBubble = type === 'bubble'
  return {
    layer_type: type,
    layer_name: isBubble ? '气泡' : '文字',
    content: '',
    speaker: '',
    shape_json: isBubble ? defaultShape : { type: '', arrow: '' },
    style_json: isBubble
      ? { ...defaultStyle, borderColor: '#000000' }
      : { ...defaultStyle, background: 'transparent', borderColor: 'transparent' },
    position_json: freePosition(layers),
    z_index: 10 + layers.length,
  }
}

/**
 * Converts what the user has typed into a percentage within the limits. Text that is not a number becomes the default
 * value.
 */
export function parsePosition(field: keyof LayerPosition, typed: string): number {
  const { min, max, defaultValue } = LAYER_LIMITS[field]
  return typed.trim() === '' || Number.isNaN(Number(typed)) ? defaultValue : clampNumber(typed, min, max)
}

/**
 * Returns the position or size of a text or bubble after a drag. `movedX` and `movedY` are percentages of the page.
 */
export function draggedPosition(
  startPosition: LayerPosition,
  mode: 'move' | 'resize',
  movedX: number,
  movedY: number,
): LayerPosition {
  const limitedValue = (field: keyof LayerPosition, distance: number, end = 100) => {
    const { min, max } = LAYER_LIMITS[field]
    return clampNumber(Math.round(startPosition[field] + distance), min, Math.max(min, Math.min(max, end)))
  }
  return mode === 'move'
    ? {
        ...startPosition,
        left: limitedValue('left', movedX, 100 - startPosition.width),
        top: limitedValue('top', movedY, 100 - startPosition.height),
      }
    : {
        ...startPosition,
        width: limitedValue('width', movedX, 100 - startPosition.left),
        height: limitedValue('height', movedY, 100 - startPosition.top),
      }
}
