import { expect, it } from 'vitest'
import { placeInFan } from './fan'

it.each([
  [0, 'translateX(0px) rotate(0deg) scale(1.15)', 1],
  [-1, 'translateX(-28px) rotate(-6deg) scale(0.94)', 0.88],
  [-5, 'translateX(-84px) rotate(-18deg) scale(0.75)', 0.4],
  [9, 'translateX(84px) rotate(18deg) scale(0.75)', 0.2],
])('%i from the middle', (distance, transform, opacity) => {
  const place = placeInFan(distance)
  expect(place.transform).toBe(transform)
  expect(place.opacity).toBeCloseTo(opacity)
})
