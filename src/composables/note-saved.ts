/**
 * What was saved stands in its row at once. The next edit begins with it, and not with what the list still says until it
 * has come again: the service would be sent the former text with the new one.
 */
export function noteSaved<Row extends object>(row: Row | undefined, changes: Partial<Row>) {
  if (row) Object.assign(row, changes)
}
