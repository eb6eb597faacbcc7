import { expect, it } from 'vitest'
import { fanStyle } from './fan'

it.each([
  [0, 'translateX(0px) rotate(0deg) scale(1.15)', 1],
  [-1, 'translateX(-28px) rotate(-6deg) scale(0.94)', 0.88],
  [-5, 'translateX(-84px) rotate(-18deg) scale(0.75)', 0.4],
  [9, 'translateX(84px) rotate(18deg) scale(0.75)', 0.2],
])(
  'thumbnails are spread like a fan around the current picture, but no wider than 3 steps: %i steps away, a thumbnail has the style %s',
  (distance, transform, opacity) => {
    const style = fanStyle(distance)
    expect(style.transform).toBe(transform)
    expect(style.opacity).toBeCloseTo(opacity)
  },
)
