/** Rows by id. New ids are always higher, so the oldest row comes first. */
export type Table<Row> = Record<string, Row>

export const rowsOf = <Row>(table: Table<Row>) => Object.values(table)

/** The highest id that each table has ever used. A new row never gets the id of a deleted one. */
const lastIds = new WeakMap<object, number>()
const lastIdIn = (table: object) => Math.max(lastIds.get(table) ?? 0, Number(Object.keys(table).at(-1)) || 0)
/**
 * Stores the highest id of a table with demo data. Otherwise, if the last row is deleted, a new row would get its id.
 */
export const noteLastId = (table: object) => void lastIds.set(table, lastIdIn(table))

export function addRow<Row extends { id: number }>(table: Table<Row>, values: Omit<Row, 'id'>): Row {
  const id = lastIdIn(table) + 1
  lastIds.set(table, id)
  return (table[id] = { ...values, id } as Row)
}

export function tableOf<Row extends { id: number }>(rows: Row[]): Table<Row> {
  return Object.fromEntries(rows.map((row) => [row.id, row]))
}

export function groupRows<Row>(rows: Row[], keyOf: (row: Row) => number) {
  const groups = new Map<number, Row[]>()
  for (const row of rows) {
    const group = groups.get(keyOf(row))
    if (group) group.push(row)
    else groups.set(keyOf(row), [row])
  }
  return groups
}

/** Returns the rows that contain the keyword in one of their texts. Without a keyword it returns all rows. */
export function searchRows<Row>(rows: Row[], keyword: string | undefined, textsOf: (row: Row) => string[]) {
  const searchText = (keyword ?? '').trim().toLowerCase()
  return rows.filter((row) => textsOf(row).join('\n').toLowerCase().includes(searchText))
}

export const shuffled = <Row>(rows: Row[]) =>
  rows
    .map((row) => ({ row, sortKey: Math.random() }))
    .sort((one, other) => one.sortKey - other.sortKey)
    .map(({ row }) => row)
