import { expect, test } from 'vitest'
import { resizeAnchoredBox, type Corner } from './crop-box'

test.each<[Corner, number, number[]]>([
  ['br', 500, [75, 100, 225, 300]],
  ['bl', -500, [0, 100, 225, 300]],
  ['tr', 500, [75, 0, 225, 300]],
  ['tl', 30, [105, 140, 120, 160]],
  ['tl', 100, [125, 500 / 3, 100, 400 / 3]],
])(
  'dragging the corner %s of the crop frame sideways by %i pixels leaves the opposite corner in place',
  (corner, dx, expected) => {
    const box = resizeAnchoredBox({ x: 75, y: 100, width: 150, height: 200 }, corner, dx, 90, {
      width: 300,
      height: 400,
    })
    const [x, y, width, height] = expected.map((value) => expect.closeTo(value))
    expect(box).toEqual({ x, y, width, height })
  },
)
