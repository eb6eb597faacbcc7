import { cursorPageOf, freshPageOf, ok, open, pageOf, type Endpoint, type OpenCall } from '../../core/call.ts'
import { found, rowsOf } from '../../core/rows.ts'
import { communityRecordsOf } from '../records.ts'
import type { PostRow } from '../rows.ts'

/** `circle` and `all` hold both kinds of posts. */
const isOfKind = (kind: string, wanted = 'all') => ['all', 'circle', kind].includes(wanted)

/** A list that is made for its reader. */
const rankedPosts = (posts: PostRow[], { query }: OpenCall, idOf: (post: PostRow) => string | number) => ({
  ...freshPageOf(posts, { before: query.before, seen: query.refresh_seen }, idOf),
  refresh_applied: Boolean(query.refresh_seed),
})

export const writingCommunity: Endpoint = {
  list: open((call) => {
    const { store, query } = call
    const posts = rowsOf(store.posts).filter(({ kind }) => isOfKind(kind, query.kind))
    if (query.mine) return ok(cursorPageOf(communityRecordsOf(call, posts, query.mine), query))
    if (query.ranked === '1') return ok({ ...rankedPosts(posts, call, ({ id }) => id), mix: 3 })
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

  circle_feed: open((call) =>
    ok(rankedPosts(rowsOf(call.store.posts), call, ({ id, answer_id }) => `${id}:${answer_id}`)),
  ),
  circle_pins: open(({ store }) => ok(store.circlePins.flatMap((id) => store.posts[id] ?? []))),
  home_pins: open(({ store }) => ok(store.homePins)),

  /** Tips and news, and the calls that the service has not put away yet. */
  features: open(({ store }) =>
    ok([
      ...rowsOf(store.features),
      ...rowsOf(store.calls).flatMap((row) => (row.archived ? [] : { ...row, feature_kind: 'call' })),
    ]),
  ),
}
