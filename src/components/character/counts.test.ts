import { expect, it } from 'vitest'
import { formatCount999, formatGuguValue, formatHeat, formatHeatWan } from './counts'

it.each([
  ['the heat of a character is shown as 0 if it is unknown', formatHeat, undefined, '0'],
  ['a heat of 9,999 is shown in full for a character', formatHeat, '9999', '9999'],
  ['a heat of 10,000 is shown as 1.0w for a character', formatHeat, 10_000, '1.0w'],
  ['a heat of 11,500 is rounded to 1.2w for a character', formatHeat, 11_500, '1.2w'],
  ['a heat of 123,456 is rounded to 12.3w for a character', formatHeat, 123_456, '12.3w'],
  ['a heat of 0 is shown as 0 for a story', formatHeatWan, 0, '0'],
  ['a heat just below 10,000 is rounded to 1万 for a story', formatHeatWan, 9999.6, '1万'],
  ['a heat of 15,500 is rounded to 1.6万 for a story', formatHeatWan, 15_500, '1.6万'],
  [
    'the number of likes is shown as 0 if the service sends a word instead of a number',
    formatCount999,
    '无',
    '0',
  ],
  ['999 likes are shown as 999', formatCount999, 999, '999'],
  ['1,000 likes are shown as 999+', formatCount999, '1000', '999+'],
  ['the 咕咕值 is shown as 0 if it is unknown', formatGuguValue, null, '0'],
  ['a 咕咕值 of 999 is shown in full', formatGuguValue, 999, '999'],
  ['a 咕咕值 of 1,000 is shown as 1k', formatGuguValue, 1000, '1k'],
  ['a 咕咕值 of 1,150 is rounded to 1.2k', formatGuguValue, 1150, '1.2k'],
  ['a 咕咕值 of 9,999 is rounded to 10k', formatGuguValue, 9999, '10k'],
  ['a 咕咕值 of 12,500 is rounded to 1.3w', formatGuguValue, 12_500, '1.3w'],
  ['a 咕咕值 just below 9,990,000 is shown as 999w', formatGuguValue, 9_989_999, '999w'],
  ['every 咕咕值 from 9,990,000 on is shown as 999w+', formatGuguValue, 9_990_000, '999w+'],
])('on the pages of characters, %s', (_, format, value, text) => expect(format(value)).toBe(text))
