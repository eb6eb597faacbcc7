import { expect, test } from 'vitest'
import { cropFromView, limitCrop, viewFromCrop, zoomBy } from './crop'

const slot = { width: 200, height: 100 }

test('a stored crop is limited to the allowed zoom and position', () => {
  expect(limitCrop({ zoom: 5, panX: -80 })).toEqual({ zoom: 3, panX: -50, panY: 0 })
  expect(limitCrop({ zoom: 0 })).toEqual({ zoom: 0.5, panX: 0, panY: 0 })
  expect(limitCrop(null)).toEqual({ zoom: 1, panX: 0, panY: 0 })
})

test.each([
  [3, 0.1, 3],
  [0.5, -0.1, 0.5],
  [1.23, 0.1, 1.33],
])('with an allowed zoom of 0.5 to 3, changing the zoom %d by %d results in %d', (zoom, step, expected) => {
  expect(zoomBy({ zoom, panX: 5, panY: 0 }, step)).toEqual({ zoom: expected, panX: 5, panY: 0 })
})

test('a picture on a comic page does not jump when the user starts to drag or zoom it', () => {
  // Doubling the size of the picture around its centre moves its corner to x = -100, y = -50. The crop then moves it
  // by 10% of the new width (40) and 25% of the new height (50).
  const crop = { zoom: 2, panX: 10, panY: 25 }
  const view = { scale: 2, x: -60, y: 0 }
  expect(viewFromCrop(crop, slot)).toEqual(view)
  expect(cropFromView(view, slot)).toEqual(crop)
  expect(cropFromView({ ...view, x: 900 }, slot)).toEqual({ ...crop, panX: 50 })
})
