import { expect, test } from 'vitest'
import { buildWorldArchive, emptyArchive, parseWorldArchive, readWrittenArchive } from './archive-text'

test.each([
  ['has none of its parts', '一座没有名字的岛。', {}],
  [
    'begins with a preface and names its era in the longer way',
    '好的，这是你的世界。\n【世界名称】\n听潮洲\n\n【时代背景设定】 王朝将尽。\n\n灯还亮着。\n',
    { worldName: '听潮洲', era: '王朝将尽。\n\n灯还亮着。' },
  ],
  [
    'writes a part twice, out of order',
    '【规则体系】灵气【世界概览】\n海上有城【规则体系】\n【旧注】潮汐即法则',
    { overview: '海上有城', rules: '【旧注】潮汐即法则' },
  ],
])('an archive is read that %s', (_name, text, sections) =>
  expect(parseWorldArchive(text)).toEqual({ ...emptyArchive(), ...sections }),
)

test('a text that the service has written is kept, whatever its form', () => {
  expect(readWrittenArchive('海上有城。\n')).toEqual({ ...emptyArchive(), overview: '海上有城。' })
  expect(readWrittenArchive('序。【时代背景】王朝将尽')).toEqual({ ...emptyArchive(), era: '王朝将尽' })
})

test('an archive is written in its order, without what was emptied', () => {
  const text = '【世界名称】\n听潮洲\n\n【规则体系】\n  \n\n【时代背景】\n王朝将尽。'
  const sections = { ...emptyArchive(), era: '王朝将尽。', worldName: '听潮洲', rules: '  ' }
  expect(buildWorldArchive(sections)).toBe(text)
})
