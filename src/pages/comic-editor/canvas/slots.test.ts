import { expect, it } from 'vitest'
import type { ComicPage, ComicShot } from '@/api/records/comics'
import { pageSlots } from './slots'

const page = (layout_json: unknown) => ({ id: 1, page_no: 1, layout_json }) as ComicPage
const shot = (id: number, slot_index: unknown) => ({ id, shot_no: id, slot_index }) as ComicShot

it('the slots of a comic page are counted from left to right and from top to bottom, whatever their order in the layout', () => {
  const layout = [
    { slot: 1, x: 0.5, y: 0, w: 0.5, h: 0.5 },
    { slot: 2, x: 0, y: 0, w: 0.5, h: 0.5 },
    { slot: 0, y: 0.5, h: 0.5 },
  ]
  const slots = pageSlots(page(layout), [shot(7, 1), shot(8, '2'), shot(9, 5)])
  expect(slots.map(({ x, y, w, shot }) => [x, y, w, shot?.id])).toEqual([
    [0, 0, 0.5, undefined],
    [0.5, 0, 0.5, 7],
    [0, 0.5, 1, 8],
  ])
})

it.each([
  ['is missing', undefined],
  ['cannot be read', 'rows'],
  ['has the wrong format', {}],
  ['is empty', null],
])('a comic page has no places for pictures if its stored layout %s', (_, layout) => {
  expect(pageSlots(page(layout), [shot(1, 0)])).toEqual([])
})
