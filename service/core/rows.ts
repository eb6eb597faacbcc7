/** Rows by id, the oldest first. */
export type Table<Row> = Record<string, Row>

export const rowsOf = <Row>(table: Table<Row>) => Object.values(table)

/** The highest id that each table has given away: that of a deleted row does not come again. */
const lastIds = new WeakMap<object, number>()
const lastIdIn = (table: object) => Math.max(lastIds.get(table) ?? 0, Number(Object.keys(table).at(-1)) || 0)
export const noteLastId = (table: object) => void lastIds.set(table, lastIdIn(table))

/** Gives the row the next id and keeps it. */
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

/** Rows in one of whose texts the keyword stands; all without one. */
export function found<Row>(rows: Row[], keyword: string | undefined, textsOf: (row: Row) => string[]) {
  const wanted = (keyword ?? '').trim().toLowerCase()
  return rows.filter((row) => textsOf(row).join('\n').toLowerCase().includes(wanted))
}

/** Another order each time. */
export const shuffled = <Row>(rows: Row[]) =>
  rows
    .map((row) => ({ row, place: Math.random() }))
    .sort((one, other) => one.place - other.place)
    .map(({ row }) => row)
