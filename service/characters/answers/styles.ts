import { ok, pageOf, type Call, type Endpoint } from '../../core/call.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'
import type { StyleRow } from '../rows.ts'

/**
 * Returns a sort key that shuffles the styles. The same seed always gives the same order, so that no page repeats or
 * skips a style.
 */
const shuffledBy = (seed: number) => (row: StyleRow) => (row.id * 7919 * seed) % 10_007

const sortKeys: Record<string, (row: StyleRow) => number> = {
  price_asc: ({ word_cost }) => word_cost,
  price_desc: ({ word_cost }) => -word_cost,
}

function filterStyles<Row extends StyleRow>(rows: Row[], { query }: Call) {
  const { part_code, era, keyword } = query
  const fitting = rows.filter((row) => row.part_code === part_code && (!era || row.era === era))
  return searchRows(fitting, keyword, ({ name, tags }) => [name, tags])
}

function pageOfStyles(rows: StyleRow[], { query }: Call) {
  const { list, ...page } = pageOf(rows, query, 50)
  return ok({ styles: list, ...page })
}

export const styleActions: Endpoint = {
  get_styles_by_category: (call) => {
    const { style_type, sort, seed, min_cost, max_cost } = call.query
    const matchingStyles = filterStyles(rowsOf(call.store.styles), call).filter(
      (row) =>
        (!style_type || row.style_type === style_type) &&
        row.word_cost >= Number(min_cost ?? 0) &&
        row.word_cost <= Number(max_cost ?? Infinity),
    )
    const sortKeyOf = sortKeys[sort] ?? (seed ? shuffledBy(Number(seed)) : () => 0)
    return pageOfStyles(
      matchingStyles.sort((one, other) => sortKeyOf(one) - sortKeyOf(other)),
      call,
    )
  },

  get_warehouse_by_category: (call) => {
    const own = call.store.ownStyles.filter(({ user_id }) => user_id === call.user.id)
    const rows = own.map(({ style_id, source_name }) => ({
      ...call.store.styles[style_id],
      source_name,
      is_warehouse: true,
    }))
    return pageOfStyles(filterStyles(rows, call), call)
  },
}
