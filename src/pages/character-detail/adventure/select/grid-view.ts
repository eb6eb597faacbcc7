/** The state of an image grid. It is either collapsed to its first images, or expanded and divided into pages. */
export interface GridView {
  isExpanded: boolean
  page: number
}

export const collapsedCount = 3
export const pageSize = 10

/** Returns the state of a grid in which the image at `index` is visible. */
export const gridViewAt = (index = 0): GridView => ({
  isExpanded: index >= collapsedCount,
  page: Math.floor(index / pageSize) + 1,
})
