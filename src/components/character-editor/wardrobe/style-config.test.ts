import { expect, test } from 'vitest'
import { readConfig, styleParams, withParams } from './style-config'

/**
 * Returns the labels of the settings in the order of the dialog. Titles of sections are in square brackets, titles of
 * their parts in round ones.
 */
const rowsOf = (...[config, slot]: Parameters<typeof styleParams>) =>
  styleParams(config, slot)
    .flatMap(({ sectionTitle, partTitle, label }) => [
      sectionTitle && `[${sectionTitle}]`,
      partTitle && `(${partTitle})`,
      label,
    ])
    .filter(Boolean)
    .join(' ')

const color = '#aabbcc'

test.each([
  [
    'the sections in a fixed order, whatever their order in the data',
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
    'only the settings of the lips for lip make-up',
    { template_type: 'makeup', category: 'lip', lip: { color }, eye: { color }, base_color: color },
    '[唇部] 颜色',
  ],
  [
    'the settings of the whole face for make-up of an unknown category',
    { template_type: 'makeup', category: 'toString', lip: { color }, eye: { color }, hair: { color } },
    '[眼部] 颜色 [唇部] 颜色',
  ],
  [
    'each colour below the title of the part that it belongs to',
    {
      eye: { eyeshadow: { color }, eyeliner: { color, width: 1 }, opacity: 1 },
      lip: { lipstick: { color } },
    },
    '[眼部] (眼影) 颜色 (眼线) 颜色 宽度 (眼部) 透明度 [唇部] (口红) 颜色',
  ],
  ['no title above settings that belong to no section', { intensity: 50, heel_height: 2 }, '鞋跟高度 浓度'],
  [
    'no settings of parts that are switched off',
    { belt: { applied: false, color }, hem: { style: 'none', color } },
    '',
  ],
  [
    'a number only if there is a slider for it',
    { hem: { layer_count: 2, angle: 30 }, sizes: [1] },
    '[下摆] 复杂程度',
  ],
  ['no settings if the style of the item is "none"', { style: 'none', color }, ''],
])('the settings dialog of a garment or make-up shows %s', (_, config, rows) => {
  expect(rowsOf(config)).toBe(rows)
})

test('the settings dialog of an accessory has no section titles, and no slider for the quantity', () => {
  const config = { brooch: { color, count: 2, layer_count: 3 }, size: 40 }
  expect(rowsOf(config, { subType: 'accessory' })).toBe('颜色 大小')
})

test('the slider of a garment setting goes up to 100, or up to 255 if the stored value is above 100', () => {
  const [small, large] = styleParams({ hem: { width: 100, length: 101 } })
  expect([small!.max, large!.max]).toEqual([100, 255])
})

test('a changed setting of a garment replaces the stored one, even if its key contains a dot', () => {
  const config = { 'a.b': { color }, a: { b: { color } }, buttons: { applied: true } }
  const params = styleParams(config)
  params.find(({ path }) => path[0] === 'a.b')!.value = '#000000'
  expect(withParams(config, params)).toEqual({ ...config, 'a.b': { color: '#000000' } })
  expect(config['a.b'].color).toBe(color)
})

test('the settings of a garment from the service cannot change the prototype of JavaScript objects', () => {
  const sent = `{"__proto__": {"color": "${color}"}, "hem": {"constructor": {"prototype": {"color": "${color}"}}}}`
  for (const config of [sent, JSON.parse(sent)]) {
    expect(readConfig(config)).toStrictEqual({ hem: {} })
    expect(styleParams(readConfig(config))).toEqual([])
  }
})

test.each([
  ['are cut off in the middle', '{"color": '],
  ['are the word null', 'null'],
  ['are a list', '[1]'],
  ['are missing', undefined],
  ['are a number', 7],
])('if the stored settings of a garment %s, the garment is loaded without settings', (_, value) => {
  expect(readConfig(value)).toEqual({})
})
