/** A button of the page bar, or a gap between two buttons. */
export type PageBarItem = number | '...'

const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index)

export const allPageNumbers = (_page: number, last: number): PageBarItem[] => range(1, last)

/** Returns five page numbers at most, with the current page in the middle if possible. */
export function fivePageNumbers(page: number, last: number): PageBarItem[] {
  const start = Math.max(Math.min(page - 2, last - 4), 1)
  return range(start, Math.min(start + 4, last))
}

/** Returns ten page numbers around the current page, and always the first and the last one. */
export function pageNumbersWithGaps(page: number, last: number): PageBarItem[] {
  if (last <= 10) return range(1, last)
  if (page <= 5) return [...range(1, 10), '...', last]
  if (page >= last - 5) return [1, '...', ...range(last - 9, last)]
  return [1, '...', ...range(page - 4, page + 5), '...', last]
}
