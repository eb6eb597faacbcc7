import { expect, test } from 'vitest'
import type { Continent } from './continents'
import { buildSeaGrid, gridOf } from './grid'

const letters: Record<string, string> = { 外海: 'o', 内海: 'i', 中央海峡: 's', 裂隙海: 'r', '': '.' }
const drawn = (name: string) =>
  buildSeaGrid(6, 8, name)
    .slice(1, -1)
    .map((row) => row.slice(1, -1).map(({ sea_name }) => letters[sea_name]))
    .map((row) => row.join(''))

const land = '........'

test.each([
  ['广袤大陆', 'has no sea inside', [land, land, land, land, land, land]],
  [
    '南北十字大陆',
    'has a strait between its northern and southern halves',
    [land, land, 'ssssssss', 'ssssssss', land, land],
  ],
  ['东西大陆', 'has a strait between its western and eastern halves', Array(6).fill('...ss...')],
  ['环形大陆', 'has an inland sea in the middle', [land, land, '...ii...', '...ii...', land, land]],
  [
    '内海大陆',
    'has an inland sea in the middle and open sea at its corners',
    ['oo....oo', 'o......o', 'o..ii..o', 'o..ii..o', 'o......o', 'oo....oo'],
  ],
  ['十字大陆', 'has open sea at its corners', ['oo....oo', land, land, land, land, 'oo....oo']],
  ['半岛', 'has open sea on its east side', Array(6).fill('.....ooo')],
])('a continent of the type %s %s', (name, _, rows) => expect(drawn(name)).toEqual(rows))

test('a ring of sea surrounds every continent', () => {
  const grid = buildSeaGrid(6, 8, '广袤大陆')
  expect([grid.length, grid[0]!.length]).toEqual([8, 10])
  const ring = grid.flat().filter(({ x, y }) => x % 9 === 0 || y % 7 === 0)
  expect(ring.every(({ sea_name }) => sea_name === '外海')).toBe(true)
})

const town = { element_id: 7, region_name: '白水渡', region_desc: '灯火彻夜不熄' }
const emptyRows = (rows: number, cols: number) =>
  Array.from({ length: rows }, () => Array.from({ length: cols }, () => ({}) as object))
const rowsWith = (rows: number, cols: number, x: number, y: number) => {
  const grid = emptyRows(rows, cols)
  grid[y]![x] = town
  return grid
}
const open = (grid_data: unknown[], template_name = '广袤大陆') =>
  gridOf({ template_name, grid_rows: 6, grid_cols: 8, grid_data } as Continent)
    .flat()
    .filter(({ element_id }) => element_id)

test.each([
  ['a grid that includes the sea around the continent', rowsWith(8, 10, 3, 2)],
  ['a grid that leaves out the sea around the continent', rowsWith(6, 8, 2, 1)],
  ['a list of single cells with their positions', [{ ...town, x: 3, y: 2 }, { ...town, x: 30, y: 2 }, null]],
])('a town keeps its place on the map of a continent if the map was stored as %s', (_, stored) => {
  expect(open(stored)).toEqual([{ x: 3, y: 2, ...town, is_sea: false, sea_name: '' }])
})

test('a town that was stored on a sea cell is left out of the map, and so is invalid map data', () => {
  expect(open(rowsWith(8, 10, 3, 3), '南北大陆')).toEqual([])
  expect(open(['?', 5])).toEqual([])
})
