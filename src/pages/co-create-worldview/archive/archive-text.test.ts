import { expect, test } from 'vitest'
import { buildWorldArchive, emptyArchive, parseWorldArchive, parseGeneratedArchive } from './archive-text'

test.each([
  ['has no labels', '一座没有名字的岛。', {}],
  [
    'begins with a preface and uses the long label of the era',
    '好的，这是你的世界。\n【世界名称】\n听潮洲\n\n【时代背景设定】 王朝将尽。\n\n灯还亮着。\n',
    { worldName: '听潮洲', era: '王朝将尽。\n\n灯还亮着。' },
  ],
  [
    'has a part twice, and the parts out of order',
    '【规则体系】灵气【世界概览】\n海上有城【规则体系】\n【旧注】潮汐即法则',
    { overview: '海上有城', rules: '【旧注】潮汐即法则' },
  ],
])('the parts are read from a text that %s', (_name, text, sections) =>
  expect(parseWorldArchive(text)).toEqual({ ...emptyArchive(), ...sections }),
)

test('a generated text without labels becomes the overview', () => {
  expect(parseGeneratedArchive('海上有城。\n')).toEqual({ ...emptyArchive(), overview: '海上有城。' })
  expect(parseGeneratedArchive('序。【时代背景】王朝将尽')).toEqual({ ...emptyArchive(), era: '王朝将尽' })
})

test('the text of an archive has its parts in a fixed order and leaves out empty ones', () => {
  const text = '【世界名称】\n听潮洲\n\n【规则体系】\n  \n\n【时代背景】\n王朝将尽。'
  const sections = { ...emptyArchive(), era: '王朝将尽。', worldName: '听潮洲', rules: '  ' }
  expect(buildWorldArchive(sections)).toBe(text)
})
