import type { ComicPage, ComicShot, LayoutSlot } from '@/api/records/comics'
import { listOrEmpty, numberOrZero } from '@/api/replies'

/** An area of a comic page that holds one picture. The position and size are fractions of the page. */
export interface PageSlot {
  x: number
  y: number
  w: number
  h: number
  shot?: ComicShot
}

/**
 * Returns the slots of a page (the areas for its pictures) from left to right and from top to bottom. `slot_index` is
 * the index in this list.
 */
export const pageSlots = (page: ComicPage, shots: readonly ComicShot[]): PageSlot[] =>
  listOrEmpty<LayoutSlot>(page.layout_json)
    .map(({ x, y, w, h }) => ({
      x: numberOrZero(x),
      y: numberOrZero(y),
      w: Number(w) || 1,
      h: Number(h) || 1,
    }))
    .sort((one, other) => one.y - other.y || one.x - other.x)
    .map((box, index) => ({
      ...box,
      shot: shots.find(({ slot_index }) => Number(slot_index ?? 0) === index),
    }))
