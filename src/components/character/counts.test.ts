import { expect, it } from 'vitest'
import { formatCount999, formatGuguValue, formatHeat, formatHeatWan } from './counts'

it.each([
  [formatHeat, undefined, '0'],
  [formatHeat, '9999', '9999'],
  [formatHeat, 10_000, '1.0w'],
  [formatHeat, 11_500, '1.2w'],
  [formatHeat, 123_456, '12.3w'],
  [formatHeatWan, 0, '0'],
  [formatHeatWan, 9999.6, '1万'],
  [formatHeatWan, 15_500, '1.6万'],
  [formatCount999, '无', '0'],
  [formatCount999, 999, '999'],
  [formatCount999, '1000', '999+'],
  [formatGuguValue, null, '0'],
  [formatGuguValue, 999, '999'],
  [formatGuguValue, 1000, '1k'],
  [formatGuguValue, 1150, '1.2k'],
  [formatGuguValue, 9999, '10k'],
  [formatGuguValue, 12_500, '1.3w'],
  [formatGuguValue, 9_989_999, '999w'],
  [formatGuguValue, 9_990_000, '999w+'],
])('the function %o formats the count %s as "%s"', (format, value, text) => expect(format(value)).toBe(text))
