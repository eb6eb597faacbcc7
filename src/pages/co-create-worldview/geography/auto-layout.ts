import type { ContinentTemplate } from '@/api/records/world'
import { isSameId } from '@/api/replies'
import type { Continent } from './continents'

/** The sizes of continent templates are given in pixels of a canvas with this size. */
const templateCanvas = { width: 800, height: 600 }
const defaultSize = { width: 300, height: 200 }
/** The distance between the cells of the layout, in percent of the canvas. */
const gapPct = 2

const templateNameOf = ({ template_name, custom_name }: Continent) => template_name || custom_name

/** Returns the size of a new continent in percent of the canvas. */
export function templateSize(template?: ContinentTemplate) {
  const percent = (size: unknown, whole: number) => Math.floor((Number(size) / whole) * 100)
  return {
    w: percent(template?.default_width || defaultSize.width, templateCanvas.width),
    h: percent(template?.default_height || defaultSize.height, templateCanvas.height),
  }
}

const centredOffset = (size: number, room = 100) => Math.floor((room - size) / 2)

/**
 * Arranges all continents in a grid, and limits their size to that of a cell. Their earlier positions are lost.
 * Returns the same list.
 */
export function autoLayoutContinents(continents: Continent[], templates: ContinentTemplate[]) {
  const count = continents.length
  const place = (continent: Continent, x: number, y: number, w: number, h: number) =>
    Object.assign(continent, { world_x_pct: x, world_y_pct: y, width_pct: w, height_pct: h })

  if (count === 1) place(continents[0]!, 12.5, 12.5, 75, 75)
  if (count < 2) return continents

  const columns = count <= 6 ? 2 : 3
  const rows = Math.ceil(count / columns)
  const cellSize = (cells: number) => Math.floor((100 - gapPct * (cells + 1)) / cells)
  const cell = { w: cellSize(columns), h: cellSize(rows) }
  const isPairOf = (word: string) =>
    count === 2 && continents.some((one) => templateNameOf(one).includes(word))
  const isTwin = isPairOf('双')
  const isNorthAndSouth = !isTwin && isPairOf('南北')

  continents.forEach((continent, index) => {
    const size = templateSize(templates.find(({ id }) => isSameId(id, continent.template_id)))
    const w = Math.min(size.w, cell.w)
    const h = Math.min(size.h, cell.h)
    const edgeOffset = (length: number) => (index ? 100 - length - gapPct : gapPct)
    const column = index % columns
    const row = Math.floor(index / columns)
    if (isTwin) place(continent, edgeOffset(w), centredOffset(h), w, h)
    else if (isNorthAndSouth) place(continent, centredOffset(w), edgeOffset(h), w, h)
    else {
      const x = gapPct + column * (cell.w + gapPct) + centredOffset(w, cell.w)
      const y = gapPct + row * (cell.h + gapPct) + centredOffset(h, cell.h)
      place(continent, x, y, w, h)
    }
  })
  return continents
}
