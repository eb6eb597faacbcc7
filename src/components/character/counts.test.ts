import { expect, it } from 'vitest'
import { formatCount999, formatGuguPoints, formatHeatW, formatHeatWan } from './counts'

it.each([
  [formatHeatW, undefined, '0'],
  [formatHeatW, '9999', '9999'],
  [formatHeatW, 10_000, '1.0w'],
  [formatHeatW, 11_500, '1.2w'],
  [formatHeatW, 123_456, '12.3w'],
  [formatHeatWan, 0, '0'],
  [formatHeatWan, 9999.6, '1万'],
  [formatHeatWan, 15_500, '1.6万'],
  [formatCount999, '无', '0'],
  [formatCount999, 999, '999'],
  [formatCount999, '1000', '999+'],
  [formatGuguPoints, null, '0'],
  [formatGuguPoints, 999, '999'],
  [formatGuguPoints, 1000, '1k'],
  [formatGuguPoints, 1150, '1.2k'],
  [formatGuguPoints, 9999, '10k'],
  [formatGuguPoints, 12_500, '1.3w'],
  [formatGuguPoints, 9_989_999, '999w'],
  [formatGuguPoints, 9_990_000, '999w+'],
])(
  'large numbers on the pages of characters are shortened: $1 is shown as $2 (by $0)',
  (format, value, text) => expect(format(value)).toBe(text),
)
