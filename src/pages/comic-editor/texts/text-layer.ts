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

export const LAYER_LIMITS: Record<keyof LayerPosition, { min: number; max: number; usual: number }> = {
  top: { min: 0, max: 100, usual: 0 },
  left: { min: 0, max: 100, usual: 0 },
  width: { min: 10, max: 90, usual: 30 },
  height: { min: 6, max: 80, usual: 12 },
}
export const maxTextLength = 500

/** A bubble or text in which no field of its shape, style and position is missing. */
export interface TextLayer extends ComicTextLayer {
  content: string
  shape_json: LayerShape
  style_json: LayerStyle
  position_json: LayerPosition
}

const usualShape: LayerShape = { type: 'round', arrow: 'bottom-left' }
const usualStyle: LayerStyle = {
  fontSize: 12,
  color: '#1a1a1a',
  background: '#ffffff',
  borderColor: '#ffffff',
  fontFamily: '',
  fontWeight: 'normal',
}
const usualPosition: LayerPosition = { top: 20, left: 20, width: 30, height: 12 }

/**
 * Adds missing fields. Numbers that are stored as text are converted, because dragging a layer calculates with them.
 */
function fillMissingFields<T extends object>(stored: unknown, usual: T): T {
  const fields = Object.entries({ ...usual, ...recordOrEmpty(stored) }).map(([name, value]) => {
    const usualValue = usual[name as keyof T]
    return [name, typeof usualValue === 'number' ? numberOr(value, usualValue) : (value ?? usualValue)]
  })
  return Object.fromEntries(fields)
}

export const normalizeLayer = (stored: ComicTextLayer): TextLayer => ({
  ...stored,
  content: stored.content ?? '',
  shape_json: fillMissingFields(stored.shape_json, usualShape),
  style_json: fillMissingFields(stored.style_json, usualStyle),
  position_json: fillMissingFields(stored.position_json, usualPosition),
  auto_generated: Boolean(Number(stored.auto_generated ?? 0)),
})

/** Returns a position where no other layer begins. A new layer exactly above another one would hide it. */
function freePosition(layers: TextLayer[]): LayerPosition {
  const isFree = ({ top, left }: LayerPosition) =>
    !layers.some(({ position_json: taken }) => taken.top === top && taken.left === left)
  const places = [0, 1, 2, 3, 4].flatMap((row) =>
    [0, 1].map((column) => ({
      ...usualPosition,
      top: usualPosition.top + row * 14,
      left: usualPosition.left + column * 34,
    })),
  )
  return places.find(isFree) ?? usualPosition
}

/**
 * Returns the fields of a new, empty bubble or text. `layers` are those already on the page: the new one should not
 * hide them.
 */
export function newLayer(type: ComicTextLayer['layer_type'], layers: TextLayer[]) {
  const isBubble = type === 'bubble'
  return {
    layer_type: type,
    layer_name: isBubble ? '气泡' : '文字',
    content: '',
    speaker: '',
    shape_json: isBubble ? usualShape : { type: '', arrow: '' },
    style_json: isBubble
      ? { ...usualStyle, borderColor: '#000000' }
      : { ...usualStyle, background: 'transparent', borderColor: 'transparent' },
    position_json: freePosition(layers),
    z_index: 10 + layers.length,
  }
}

/**
 * Converts what the user has typed into a percentage within the limits. Text that is not a number becomes the default
 * value.
 */
export function parsePosition(side: keyof LayerPosition, typed: string): number {
  const { min, max, usual } = LAYER_LIMITS[side]
  return typed.trim() === '' || Number.isNaN(Number(typed)) ? usual : clampNumber(typed, min, max)
}

/** Returns the position or size of a layer after a drag. `across` and `down` are percentages of the page. */
export function draggedPosition(
  from: LayerPosition,
  mode: 'move' | 'resize',
  across: number,
  down: number,
): LayerPosition {
  const dragged = (side: keyof LayerPosition, distance: number, end = 100) => {
    const { min, max } = LAYER_LIMITS[side]
    return clampNumber(Math.round(from[side] + distance), min, Math.max(min, Math.min(max, end)))
  }
  return mode === 'move'
    ? {
        ...from,
        left: dragged('left', across, 100 - from.width),
        top: dragged('top', down, 100 - from.height),
      }
    : {
        ...from,
        width: dragged('width', across, 100 - from.left),
        height: dragged('height', down, 100 - from.top),
      }
}
