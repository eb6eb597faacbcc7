/**
 * Writes saved changes into the row of a list, without waiting for the list to reload. Otherwise the next edit would
 * start from the old values and save them again.
 */
export function updateRow<Row extends object>(row: Row | undefined, changes: Partial<Row>) {
  if (row) Object.assign(row, changes)
}
