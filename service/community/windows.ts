/**
 * A piece of a list that goes on in both directions. Cursors name rows and not places, so that nothing is skipped when
 * somebody posts meanwhile.
 */
export function windowOf<Row>(
  rows: Row[],
  { before, after, anchor }: Record<string, string>,
  keyOf: (row: Row) => string | number,
  size = 12,
) {
  const placeOf = (key: string) => rows.findIndex((row) => String(keyOf(row)) === key)
  const end = after ? Math.max(0, placeOf(after)) : Infinity
  const start = after
    ? Math.max(0, end - size)
    : before
      ? placeOf(before) + 1 || rows.length
      : Math.max(0, placeOf(anchor))
  const items = rows.slice(start, Math.min(end, start + size))
  const cursorAt = (place: number, isLast: boolean) =>
    isLast || !items.length ? '' : String(keyOf(items.at(place)!))
  return {
    items,
    next_cursor: cursorAt(-1, start + items.length >= rows.length),
    previous_cursor: cursorAt(0, start === 0),
  }
}
