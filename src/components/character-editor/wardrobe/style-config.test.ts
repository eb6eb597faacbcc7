import { expect, test } from 'vitest'
import { readConfig, styleParams, withParams } from './style-config'

/** The rows as they stand on the screen, their sections and the parts of those in brackets. */
const rowsOf = (...[config, slot]: Parameters<typeof styleParams>) =>
  styleParams(config, slot)
    .flatMap(({ header, part, label }) => [header && `[${header}]`, part && `(${part})`, label])
    .filter(Boolean)
    .join(' ')

const color = '#aabbcc'

test.each([
  [
    'sections in their order, whatever the order of the keys',
    {
      template_type: 'clothing',
      era: 'modern',
      style: '日常',
      base_color: color,
      unknown: { color },
      collar: { color },
    },
    '[领型] 颜色 底色 [unknown] 颜色',
  ],
  [
    'only what belongs to the make-up',
    { template_type: 'makeup', category: 'lip', lip: { color }, eye: { color }, base_color: color },
    '[唇部] 颜色',
  ],
  [
    'the whole face for any other make-up',
    { template_type: 'makeup', category: 'toString', lip: { color }, eye: { color }, hair: { color } },
    '[眼部] 颜色 [唇部] 颜色',
  ],
  [
    'each colour below the name of what it colours',
    {
      eye: { eyeshadow: { color }, eyeliner: { color, width: 1 }, opacity: 1 },
      lip: { lipstick: { color } },
    },
    '[眼部] (眼影) 颜色 (眼线) 颜色 宽度 (眼部) 透明度 [唇部] (口红) 颜色',
  ],
  ['what stands in no section under no name but its own', { intensity: 50, heel_height: 2 }, '鞋跟高度 浓度'],
  ['nothing that is switched off', { belt: { applied: false, color }, hem: { style: 'none', color } }, ''],
  [
    'no other numbers than those of sliders',
    { hem: { layer_count: 2, angle: 30 }, sizes: [1] },
    '[下摆] 复杂程度',
  ],
  ['nothing of a style that is off as a whole', { style: 'none', color }, ''],
])('a configuration offers %s', (_, config, rows) => {
  expect(rowsOf(config)).toBe(rows)
})

test('there is one of each ornament, and no section', () => {
  const config = { brooch: { color, count: 2, layer_count: 3 }, size: 40 }
  expect(rowsOf(config, { subType: 'accessory' })).toBe('颜色 大小')
})

test('a slider reaches as far as its number needs', () => {
  const [small, large] = styleParams({ hem: { width: 100, length: 101 } })
  expect([small!.max, large!.max]).toEqual([100, 255])
})

test('changed values stand where they came from, also below keys with dots', () => {
  const config = { 'a.b': { color }, a: { b: { color } }, buttons: { applied: true } }
  const params = styleParams(config)
  params.find(({ path }) => path[0] === 'a.b')!.value = '#000000'
  expect(withParams(config, params)).toEqual({ ...config, 'a.b': { color: '#000000' } })
  expect(config['a.b'].color).toBe(color)
})

test('what the service sends never reaches a prototype', () => {
  const sent = `{"__proto__": {"color": "${color}"}, "hem": {"constructor": {"prototype": {"color": "${color}"}}}}`
  for (const config of [sent, JSON.parse(sent)]) {
    expect(readConfig(config)).toStrictEqual({ hem: {} })
    expect(styleParams(readConfig(config))).toEqual([])
  }
})

test.each(['{"color": ', 'null', '[1]', undefined, 7])('%s is an empty configuration', (value) => {
  expect(readConfig(value)).toEqual({})
})
