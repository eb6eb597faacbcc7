import { expect, it } from 'vitest'
import { containsSensitiveText, hasMinorRisk } from './text-checks'

it.each([
  ['他今年15岁，经常抽烟', true],
  ['他今年15岁\n经常抽烟', true],
  ['他今年25岁，经常抽烟', false],
  ['第215岁的老妖喝酒', true],
  ['未满十八岁禁止饮酒', true],
  ['不到 16 岁\n禁止饮酒', true],
  ['学生们打架了', true],
  ['学生们\n打架了', false],
  ['打架的是学生', false],
  ['七岁的男孩在抽烟', true],
  ['七岁的男孩在抽YaN', true],
  ['七十岁的老人在抽烟', false],
  ['低龄化的暴力内容', true],
  ['低龄化的违法内容', false],
  ['20岁 3年级 打架', true],
  ['孩子们在操场上玩', false],
  ['问题少年犯罪', true],
])('whether the text %j is risky for minors: %s', (text, risky) => {
  expect(hasMinorRisk(text)).toBe(risky)
  expect(containsSensitiveText(text)).toBe(risky)
})

it('a text that contains a banned name is refused, and values that are no text are ignored', () => {
  expect(containsSensitiveText('某某法轮功学员')).toBe(true)
  for (const value of [null, undefined, 15, '', {}]) expect(containsSensitiveText(value)).toBe(false)
})

it('checking a long chapter without line breaks takes less than half a second', () => {
  const chapter = '二十岁的学生看见孩子们。'.repeat(20_000) + '暴'
  const start = performance.now()
  expect(hasMinorRisk(`暴力。${chapter}`)).toBe(false)
  expect(performance.now() - start).toBeLessThan(500)
})
