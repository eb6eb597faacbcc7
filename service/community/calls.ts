import { pageOf, type OpenCall } from '../core/call.ts'
import { searchRows, rowsOf } from '../core/rows.ts'
import type { CallRow } from './rows.ts'

const uniqueOf = (texts: string[]) => [...new Set(texts)].filter(Boolean)

/**
 * Sorts calls for submissions by deadline. Open calls begin with the nearest deadline, and those without a deadline
 * come last. Archived calls begin with the latest deadline.
 */
const byDeadline = (one: CallRow, other: CallRow) => {
  const [earlier, later] = one.archived ? [other, one] : [one, other]
  return (earlier.deadline || '9').localeCompare(later.deadline || '9')
}

export function callsPage({ store, query }: OpenCall) {
  const { state, platform, category, sort, with_filters, focus_id } = query
  const all = rowsOf(store.calls)
  const filteredCalls = searchRows(all, query.q, (row) => [
    row.title,
    row.platform,
    row.category,
    row.summary,
  ]).filter(
    (row) =>
      (!state || row.archived === (state === 'archived')) &&
      (!platform || row.platform === platform) &&
      (!category || row.category === category),
  )
  if (sort === 'deadline') filteredCalls.sort(byDeadline)
  if (sort === 'new') filteredCalls.reverse()
  const { list, has_more } = pageOf(filteredCalls, query, 10)
  return {
    items: list,
    has_more,
    ...(with_filters && {
      filters: {
        platforms: uniqueOf(all.map((row) => row.platform)),
        categories: uniqueOf(all.map((row) => row.category)),
      },
    }),
    ...(focus_id && { focus: store.calls[focus_id] ?? null }),
  }
}
