import { expect, it } from 'vitest'
import { occupationOrRace, nameFontSize, firstSentenceAbout } from './hero-texts'

it.each([
  ['一二三四五', 375, 26],
  ['Maximiliana of Orange', 375, 18],
  ['沈渡', 375, 40],
  ['未命名角色', 0, 26],
])(
  'if the name of a character is %s and the reported screen width is %i, the name has a font size of %i pixels',
  (name, screen, size) => expect(nameFontSize(name, screen)).toBe(size),
)

it.each([
  ['the first one of the text about its personality', { personality: '冷静。但偶尔冲动' }, '冷静。'],
  ['left out if the text about its personality is only a punctuation mark', { personality: '！' }, ''],
  [
    'the first line of its biography if the text about its personality is empty',
    { personality: '', biography: ' 在渡口长大\n后来走了' },
    '在渡口长大。',
  ],
  ['left out if the character has neither a personality nor a biography', {}, ''],
])('the sentence that introduces a character on its page is %s', (_, texts, quote) =>
  expect(firstSentenceAbout({ id: 1, ...texts })).toBe(quote),
)

it.each([
  ['its occupation', { occupation: 'sailor', race_code: 'elf' }, '水手'],
  [
    'its race if the user has typed an occupation that is not in the list',
    { occupation: '摆渡人', race_code: 'elf' },
    '精灵',
  ],
  ['角色 if it has neither an occupation nor a race', {}, '角色'],
])('the label below the name of a character is %s', (_, codes, calling) =>
  expect(occupationOrRace({ id: 1, ...codes })).toBe(calling),
)
