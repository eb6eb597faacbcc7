import { expect, test } from 'vitest'
import { autoLayoutContinents } from './auto-layout'
import type { Continent } from './continents'

const templates = [
  { id: 1, name: '广袤大陆', icon: '' },
  { id: 2, name: '巨大陆', icon: '', default_width: 800, default_height: 600 },
]
const continent = (template_name: string, template_id = 1) =>
  ({ template_name, template_id, custom_name: '' }) as Continent

test.each([
  ['a single continent in the middle, whatever its size', [continent('半岛')], ['12.5/12.5 75×75']],
  ['two continents side by side', [continent('半岛'), continent('半岛')], ['7/33 37×33', '56/33 37×33']],
  [
    'two continents at the left and right edge if one of them has the type 双子大陆 (twin continents)',
    [continent('半岛'), continent('双子大陆')],
    ['2/33 37×33', '61/33 37×33'],
  ],
  [
    'two continents at the top and bottom edge if one of them has the type 南北大陆 (north and south)',
    [continent('南北大陆'), continent('半岛')],
    ['31/2 37×33', '31/65 37×33'],
  ],
  [
    'three continents in a grid, whatever their types',
    [continent('双子大陆'), continent('半岛'), continent('半岛')],
    ['7/9 37×33', '56/9 37×33', '7/58 37×33'],
  ],
  [
    'seven large continents in a grid, each reduced to the size of its cell',
    Array.from({ length: 7 }, () => continent('巨大陆', 2)),
    ['2/2', '34/2', '66/2', '2/34', '34/34', '66/34', '2/66'].map((place) => `${place} 30×30`),
  ],
])('the automatic layout of a world map places %s', (_, continents, places) => {
  const laidOut = autoLayoutContinents(continents, templates)
  expect(
    laidOut.map((one) => `${one.world_x_pct}/${one.world_y_pct} ${one.width_pct}×${one.height_pct}`),
  ).toEqual(places)
})
