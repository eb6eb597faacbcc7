import { cursorPageOf, ok, open, pageOf, type Endpoint } from '../call.ts'
import { found, rowsOf } from '../rows.ts'

/** `circle` and `all` hold both kinds of posts. */
const isOfKind = (kind: string, wanted = 'all') => ['all', 'circle', kind].includes(wanted)

export const writingCommunity: Endpoint = {
  list: open(({ store, query }) => {
    const posts = rowsOf(store.posts).filter(({ kind }) => isOfKind(kind, query.kind))
    return ok(
      cursorPageOf(
        found(posts, query.q, (row) => [row.title, row.excerpt, row.author]),
        query,
      ),
    )
  }),

  calls: open(({ store, query }) => {
    const { list, has_more } = pageOf(
      found(rowsOf(store.calls), query.q, (row) => [row.title, row.platform, row.category, row.summary]),
      query,
      10,
    )
    return ok({ items: list, has_more })
  }),
}
