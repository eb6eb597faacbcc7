import type { ComicPage, ComicShot, LayoutSlot } from '@/api/records/comics'
import { listOrEmpty, numberOrZero } from '@/api/replies'

/** In fractions of the page. */
export interface PageSlot {
  x: number
  y: number
  w: number
  h: number
  shot?: ComicShot
}

/** The slots of a page in reading order, which is how its shots name them. */
export const pageSlots = (page: ComicPage, shots: readonly ComicShot[]): PageSlot[] =>
  listOrEmpty<LayoutSlot>(page.layout_json)
    .map(({ x, y, w, h }) => ({
      x: numberOrZero(x),
      y: numberOrZero(y),
      w: Number(w) || 1,
      h: Number(h) || 1,
    }))
    .sort((one, other) => one.y - other.y || one.x - other.x)
    .map((box, place) => ({
      ...box,
      shot: shots.find(({ slot_index }) => Number(slot_index ?? 0) === place),
    }))
