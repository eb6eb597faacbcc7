/**
 * Returns a page of a list that can be read in both directions. A cursor is the key of a row, not its position. So
 * the next page neither repeats nor skips a row if a post was added meanwhile.
 */
export function windowOf<Row>(
  rows: Row[],
  { before, after, anchor }: Record<string, string>,
  keyOf: (row: Row) => string | number,
  size = 12,
) {
  const indexOf = (key: string) => rows.findIndex((row) => String(keyOf(row)) === key)
  const end = after ? Math.max(0, indexOf(after)) : Infinity
  const start = after
    ? Math.max(0, end - size)
    : before
      ? indexOf(before) + 1 || rows.length
      : Math.max(0, indexOf(anchor))
  const items = rows.slice(start, Math.min(end, start + size))
  const cursorAt = (index: number, isLast: boolean) =>
    isLast || !items.length ? '' : String(keyOf(items.at(index)!))
  return {
    items,
    next_cursor: cursorAt(-1, start + items.length >= rows.length),
    previous_cursor: cursorAt(0, start === 0),
  }
}
