import type { MapCell } from '@/api/records/world'
import { numberOrZero } from '@/api/replies'
import type { Continent } from './continents'
import type { PlaceText } from './place-text'
import { seaCellPattern } from './sea-pattern'

export interface GridCell extends MapCell {
  /** The name and description that the user has typed in the naming dialog, but has not saved. */
  typed?: PlaceText
}
export type Grid = GridCell[][]

const emptyCell = { element_id: null, region_name: '', region_desc: '' }

/**
 * Returns the grid of a continent on which no rivers, towns or other elements were placed yet. The name of the
 * continent decides which cells are sea: 半岛 (peninsula), for example, has sea on one side. A ring of sea cells
 * surrounds the continent.
 */
export function buildSeaGrid(rows: number, cols: number, name: string): Grid {
  const cellAt = (x: number, y: number): GridCell => {
    const isRing = x === 0 || y === 0 || x > cols || y > rows
    const sea = isRing ? { is_sea: true, sea_name: '外海' } : seaCellPattern(x - 1, y - 1, rows, cols, name)
    return { x, y, ...emptyCell, ...sea }
  }
  return Array.from({ length: rows + 2 }, (_, y) => Array.from({ length: cols + 2 }, (_, x) => cellAt(x, y)))
}

const sizeOf = ({ grid_rows, grid_cols }: Continent) => ({
  rows: Math.trunc(Number(grid_rows)) || 6,
  cols: Math.trunc(Number(grid_cols)) || 8,
})

export function emptyGridOf(continent: Continent) {
  const { rows, cols } = sizeOf(continent)
  return buildSeaGrid(rows, cols, continent.template_name || continent.custom_name || '')
}

type StoredCell = Partial<GridCell> | null

/**
 * Reads the map of a continent. It may be stored in three forms: all rows of cells, the rows without the border of
 * sea cells that surrounds every continent, or a list of cells with coordinates.
 */
function storedCells({ grid_data, ...continent }: Continent): { x?: number; y?: number; cell: StoredCell }[] {
  const [first] = grid_data ?? []
  if (!Array.isArray(first))
    return ((grid_data as StoredCell[]) ?? []).map((cell) => ({ x: cell?.x, y: cell?.y, cell }))
  const { rows, cols } = sizeOf(continent as Continent)
  const ringWidth = grid_data.length === rows && first.length === cols ? 1 : 0
  return (grid_data as StoredCell[][]).flatMap((row, y) =>
    row.slice(0, first.length).map((cell, x) => ({ x: x + ringWidth, y: y + ringWidth, cell })),
  )
}

/**
 * Returns the map of a continent with the rivers, towns and other elements that were saved. Those on sea cells are
 * left out.
 */
export function gridOf(continent: Continent) {
  const grid = emptyGridOf(continent)
  for (const { x, y, cell } of storedCells(continent)) {
    const target = grid[Number(y)]?.[Number(x)]
    if (!target || target.is_sea || !cell || !numberOrZero(cell.element_id)) continue
    const { element_id, region_name = '', region_desc = '', typed } = cell
    Object.assign(target, { element_id: Number(element_id), region_name, region_desc, typed })
  }
  return grid
}

/** The grid for the service, without texts that the user has typed but not saved. */
export const withoutTypedTexts = (grid: Grid): Grid =>
  grid.map((row) => row.map((cell) => ({ ...cell, typed: undefined })))

export const clearCell = (cell: GridCell) => {
  delete cell.typed
  Object.assign(cell, emptyCell)
}
