import { expect, it } from 'vitest'
import { occupationOrRace, nameFontSize, quoteOf } from './hero-texts'

it.each([
  ['一二三四五', 375, 26],
  ['Maximiliana of Orange', 375, 18],
  ['沈渡', 375, 40],
  ['未命名角色', 0, 26],
])('the name %s on a screen %i pixels wide (0: unknown) has letters of %i pixels', (name, screen, size) =>
  expect(nameFontSize(name, screen)).toBe(size),
)

it.each([
  [{ personality: '冷静。但偶尔冲动' }, '冷静。'],
  [{ personality: '！' }, ''],
  [{ personality: '', biography: ' 在渡口长大\n后来走了' }, '在渡口长大。'],
  [{}, ''],
])('the quote shown for a character with %j is "%s"', (texts, quote) =>
  expect(quoteOf({ id: 1, ...texts })).toBe(quote),
)

it.each([
  [{ occupation: 'sailor', race_code: 'elf' }, '水手'],
  [{ occupation: '摆渡人', race_code: 'elf' }, '精灵'],
  [{}, '角色'],
])('the label below the name of a character with %j is %s', (codes, calling) =>
  expect(occupationOrRace({ id: 1, ...codes })).toBe(calling),
)
