import { picture } from '../core/pictures.ts'
import { pageSize } from './layouts.ts'
import type { ComicLayerRow } from './rows.ts'

export const newLayer = {
  shot_id: 0,
  layer_type: 'text',
  layer_name: '',
  content: '',
  speaker: '',
  shape_json: {},
  style_json: {},
  position_json: { top: 20, left: 20, width: 30, height: 12 },
  z_index: 10,
  auto_generated: false,
  bubble_png: '',
} as const

/** Returns the address of the image of a speech bubble without its text. Plain texts have no such image. */
export function bubblePicture({ layer_type, shape_json, style_json, position_json }: ComicLayerRow) {
  if (layer_type !== 'bubble') return ''
  const width = Math.round((position_json.width * pageSize.width) / 100)
  const height = Math.round((position_json.height * pageSize.height) / 100)
  const { type = 'round', arrow = 'bottom-left' } = shape_json
  const { background = '#ffffff', borderColor = '#000000' } = style_json
  return picture(width, height, [type, arrow, background, borderColor].join('|'), 'bubble')
}
