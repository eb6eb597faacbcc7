import { expect, it } from 'vitest'
import { containsSensitiveText, hasMinorRisk } from './text-checks'

it.each([
  ['a text about a 15-year-old who smokes is refused', '他今年15岁，经常抽烟', true],
  [
    'a text that mentions a 15-year-old and smoking on different lines is refused',
    '他今年15岁\n经常抽烟',
    true,
  ],
  ['a text about a 25-year-old who smokes is accepted', '他今年25岁，经常抽烟', false],
  [
    'a text about a 215-year-old demon who drinks is refused, because only the last two digits of an age count',
    '第215岁的老妖喝酒',
    true,
  ],
  [
    'even a text that forbids people under eighteen to drink is refused, because the check only looks for certain words',
    '未满十八岁禁止饮酒',
    true,
  ],
  [
    'a text that mentions people under 16 and drinking on different lines is refused',
    '不到 16 岁\n禁止饮酒',
    true,
  ],
  ['a text about students who fight is refused', '学生们打架了', true],
  ['a text that mentions students and a fight on different lines is accepted', '学生们\n打架了', false],
  [
    'a text in which the word for fighting comes before the word for students is accepted, because only the opposite order counts',
    '打架的是学生',
    false,
  ],
  [
    'a text about a boy who smokes is refused, even if his age is written in Chinese characters',
    '七岁的男孩在抽烟',
    true,
  ],
  [
    'a text about a boy who smokes is refused, even if the word for smoking is partly written in Latin letters',
    '七岁的男孩在抽YaN',
    true,
  ],
  [
    'a text about a 70-year-old who smokes is accepted, even if the age is written in Chinese characters',
    '七十岁的老人在抽烟',
    false,
  ],
  ['a text with the word 低龄 (very young) before violence is refused', '低龄化的暴力内容', true],
  [
    'a text with the word 低龄 (very young) before 违法 (illegal) is accepted, because only certain dangers count after 低龄',
    '低龄化的违法内容',
    false,
  ],
  [
    'a text that mentions an age, a school class and a fight is refused, even if the age is 20',
    '20岁 3年级 打架',
    true,
  ],
  ['a text about children who play is accepted', '孩子们在操场上玩', false],
  ['a text about teenagers who commit crimes is refused', '问题少年犯罪', true],
])('protection of minors: %s', (_, text, risky) => {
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
