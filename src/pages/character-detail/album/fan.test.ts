import { expect, it } from 'vitest'
import { fanStyle } from './fan'

it.each([
  ['the current one is upright and larger than the others', 0, 'translateX(0px) rotate(0deg) scale(1.15)', 1],
  [
    'the one to the left of the current one is tilted to the left',
    -1,
    'translateX(-28px) rotate(-6deg) scale(0.94)',
    0.88,
  ],
  [
    'the fifth one to the left is tilted no further than the third',
    -5,
    'translateX(-84px) rotate(-18deg) scale(0.75)',
    0.4,
  ],
  [
    'the ninth one to the right is tilted no further than the third',
    9,
    'translateX(84px) rotate(18deg) scale(0.75)',
    0.2,
  ],
])('when the thumbnails of an album are spread like a fan, %s', (_, distance, transform, opacity) => {
  const style = fanStyle(distance)
  expect(style.transform).toBe(transform)
  expect(style.opacity).toBeCloseTo(opacity)
})
