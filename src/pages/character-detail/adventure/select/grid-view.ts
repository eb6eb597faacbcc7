/** How much of a grid of pictures is seen: the first few, or page by page all of them. */
export interface GridView {
  isExpanded: boolean
  page: number
}

export const few = 3
export const pageSize = 10

/** In which the picture at that place is seen. */
export const viewOf = (place = 0): GridView => ({
  isExpanded: place >= few,
  page: Math.floor(place / pageSize) + 1,
})
