import { describe, expect, it } from 'vitest'
import type { ComicTextLayer, LayerPosition } from '@/api/records/comics'
import { BUBBLE_SHAPES, BUBBLE_TAILS, draggedPosition, normalizeLayer, parsePosition } from './text-layer'
import { bubbleOutline } from './bubble-outline'
import { fontLabel } from './font-label'

it.each([
  ['a text without a font of its own is labelled 默认字体', '', '默认字体'],
  ['the font Dao-Li Ti has the Chinese name 刀隶体', 'Dao-Li Ti', '刀隶体'],
  ['the font DongFang_DaKai has the Chinese name 东方大楷', 'DongFang_DaKai', '东方大楷'],
  ['the font msyh has the Chinese name 雅黑体', 'msyh', '雅黑体'],
  [
    'the font msyh-light keeps its original name, because the app knows no Chinese one',
    'msyh-light',
    'msyh-light',
  ],
  [
    'the font Alibaba-PuHuiTi-SemiBold has the Chinese name 普惠半粗体',
    'Alibaba-PuHuiTi-SemiBold',
    '普惠半粗体',
  ],
  [
    'the font AlibabaPuHuiTi_ExtraBold has the Chinese name 普惠特粗体',
    'AlibabaPuHuiTi_ExtraBold',
    '普惠特粗体',
  ],
  ['the font alibabapuhuiti has the Chinese name 普惠常规体', 'alibabapuhuiti', '普惠常规体'],
  ['the font pu-hui keeps its original name, because the app knows no Chinese one', 'pu-hui', 'pu-hui'],
  [
    'the font Long Cang keeps its original name, because the app knows no Chinese one',
    'Long Cang',
    'Long Cang',
  ],
])('%s', (_, family, label) => expect(fontLabel(family)).toBe(label))

it.each<[keyof LayerPosition, string, number]>([
  ['width', '95', 90],
  ['height', '2', 6],
  ['top', '', 0],
  ['width', '', 30],
  ['height', 'abc', 12],
  ['left', '33.5', 33.5],
])(
  'the field "%s" of a text on a comic page turns the input "%s" into an allowed value: %d percent',
  (side, typed, value) => expect(parsePosition(side, typed)).toBe(value),
)

describe('dragging a text on a comic page', () => {
  const from = { top: 20, left: 20, width: 30, height: 12 }
  it.each<[string, 'move' | 'resize', number, number, Partial<LayerPosition>]>([
    ['to move it goes in steps of one percent of the page', 'move', 10.4, 0.6, { left: 30, top: 21 }],
    ['to move it stops at the edges of the page', 'move', 90, -90, { left: 70, top: 0 }],
    [
      'to resize it stops at the edge of the page and at the smallest allowed height',
      'resize',
      90,
      -90,
      { width: 80, height: 6 },
    ],
  ])('%s', (_, mode, across, down, changed) =>
    expect(draggedPosition(from, mode, across, down)).toEqual({ ...from, ...changed }),
  )

  it('works if the position of the text is stored as strings or is incomplete', () => {
    const stored = { top: '20.50', left: '', width: '30', height: null }
    const { position_json } = normalizeLayer({ position_json: stored } as unknown as ComicTextLayer)
    expect(draggedPosition(position_json, 'move', 10, 10)).toEqual({ ...from, left: 30, top: 31 })
  })
})

describe('the outline of a speech bubble', () => {
  const sizes = [
    [36, 36],
    [107, 75],
    [320, 40],
    [36, 500],
  ] as const
  const shapes = Object.keys(BUBBLE_SHAPES) as (keyof typeof BUBBLE_SHAPES)[]
  const tails = Object.keys(BUBBLE_TAILS) as (keyof typeof BUBBLE_TAILS)[]
  it.each(shapes)(
    'stays within its box, at any size and with any tail, if the bubble has the shape "%s"',
    (shape) => {
      for (const tail of tails)
        for (const [width, height] of sizes) {
          const path = bubbleOutline(shape, tail, width, height)
          expect(path).not.toMatch(/NaN|undefined/)
          const points = path.matchAll(/[ML](-?[\d.]+) (-?[\d.]+)/g)
          for (const [, x, y] of points) {
            expect(Math.abs(Number(x) - width / 2)).toBeLessThanOrEqual(width / 2 + 1)
            expect(Math.abs(Number(y) - height / 2)).toBeLessThanOrEqual(height / 2 + 1)
          }
        }
    },
  )
})
