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

export const FONT_SIZES = Array.from({ length: 25 }, (_, place) => place + 8)

export const LAYER_LIMITS: Record<keyof LayerPosition, { min: number; max: number; usual: number }> = {
  top: { min: 0, max: 100, usual: 0 },
  left: { min: 0, max: 100, usual: 0 },
  width: { min: 10, max: 90, usual: 30 },
  height: { min: 6, max: 80, usual: 12 },
}
export const longestText = 500

/** With everything that says how it looks. */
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

/** Numbers are numbers: a drag adds to them. */
function completed<T extends object>(stored: unknown, usual: T): T {
  const fields = Object.entries({ ...usual, ...recordOrEmpty(stored) }).map(([name, value]) => {
    const known = usual[name as keyof T]
    return [name, typeof known === 'number' ? numberOr(value, known) : (value ?? known)]
  })
  return Object.fromEntries(fields)
}

export const normalizeLayer = (stored: ComicTextLayer): TextLayer => ({
  ...stored,
  content: stored.content ?? '',
  shape_json: completed(stored.shape_json, usualShape),
  style_json: completed(stored.style_json, usualStyle),
  position_json: completed(stored.position_json, usualPosition),
  auto_generated: Boolean(Number(stored.auto_generated ?? 0)),
})

/** The usual place, or one beside or below it: what covers another text exactly looks as if that were gone. */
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

/** What the service is asked to add to a page that has these already. */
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

/** What was typed for a side or a size, within what the page allows. */
export function typedPosition(side: keyof LayerPosition, typed: string): number {
  const { min, max, usual } = LAYER_LIMITS[side]
  return typed.trim() === '' || Number.isNaN(Number(typed)) ? usual : clampNumber(typed, min, max)
}

/** Where a drag over this distance, in percent of the page, takes a layer. */
export function draggedPosition(
  from: LayerPosition,
  mode: 'move' | 'resize',
  across: number,
  down: number,
): LayerPosition {
  const dragged = (side: keyof LayerPosition, way: number, most = 100) => {
    const { min, max } = LAYER_LIMITS[side]
    return clampNumber(Math.round(from[side] + way), min, Math.max(min, Math.min(max, most)))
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
