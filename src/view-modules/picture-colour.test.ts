import { expect, it } from 'vitest'
import { toHsl, toRgb, type Rgb } from './picture-colour'

it.each<[Rgb, number, number, number]>([
  [[255, 245, 232], 33.9, 1, 0.955],
  [[128, 128, 128], 0, 0, 0.502],
  [[255, 0, 51], 348, 1, 0.5],
  [[20, 80, 40], 140, 0.6, 0.196],
  [[38, 52, 90], 223.8, 0.406, 0.251],
  [[255, 255, 255], 0, 0, 1],
])('the RGB colour %j is converted to HSL and back', (colour, hue, saturation, lightness) => {
  const hsl = toHsl(colour)
  expect(hsl.hue).toBeCloseTo(hue, 1)
  expect(hsl.saturation).toBeCloseTo(saturation, 2)
  expect(hsl.lightness).toBeCloseTo(lightness, 2)
  expect(toRgb(hsl).map(Math.round)).toEqual(colour)
})
