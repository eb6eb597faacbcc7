import { expect, test } from 'vitest'
import { buildWorldArchive, emptySections, parseWorldArchive, parseGeneratedText } from './world-text'

test.each([
  ['finds no parts if the text has no labels such as 【世界概览】', '一座没有名字的岛。', {}],
  [
    'ignores a preface and accepts the long label 【时代背景设定】',
    '好的，这是你的世界。\n【世界名称】\n听潮洲\n\n【时代背景设定】 王朝将尽。\n\n灯还亮着。\n',
    { worldName: '听潮洲', era: '王朝将尽。\n\n灯还亮着。' },
  ],
  [
    'accepts the parts in any order, and uses the last one if a part appears twice',
    '【规则体系】灵气【世界概览】\n海上有城【规则体系】\n【旧注】潮汐即法则',
    { overview: '海上有城', rules: '【旧注】潮汐即法则' },
  ],
])('parsing the description of a world %s', (_name, text, sections) =>
  expect(parseWorldArchive(text)).toEqual({ ...emptySections(), ...sections }),
)

test('a description of a world that AI has written without labels becomes the overview of the world', () => {
  expect(parseGeneratedText('海上有城。\n')).toEqual({ ...emptySections(), overview: '海上有城。' })
  expect(parseGeneratedText('序。【时代背景】王朝将尽')).toEqual({ ...emptySections(), era: '王朝将尽' })
})

test('the description of a world has its parts in a fixed order and leaves out empty ones', () => {
  const text = '【世界名称】\n听潮洲\n\n【规则体系】\n  \n\n【时代背景】\n王朝将尽。'
  const sections = { ...emptySections(), era: '王朝将尽。', worldName: '听潮洲', rules: '  ' }
  expect(buildWorldArchive(sections)).toBe(text)
})
