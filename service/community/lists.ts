import { freshPageOf, type OpenCall } from '../core/call.ts'
import { searchRows } from '../core/rows.ts'
import { updateHelpState } from './help.ts'
import { feedRow, listedPost, postsOfKind } from './posts.ts'
import { recordsOf } from './records.ts'
import type { PostRow } from './rows.ts'
import { windowOf } from './windows.ts'

const helpFilters: Record<string, (post: PostRow) => boolean> = {
  open: ({ help }) => help?.state === 'open',
  bounty: ({ help }) => Number(help?.gross) > 0,
  free: ({ help }) => help?.gross === 0,
  closed: ({ help }) => help?.state === 'paid' || help?.state === 'closed',
}

/** Returns the posts for the feed and the search of the app. */
export function feedPage({ store, query }: OpenCall) {
  const posts = postsOfKind(store, query.kind)
  const shown = (post: PostRow) => feedRow(store, post)
  if (query.ranked === '1') {
    const page = rankedPage(posts, query, ({ id }) => id)
    return { ...page, items: page.items.map(shown), mix: 3 }
  }
  const rows = searchRows(posts.map(shown), query.q, (row) => [row.title, row.excerpt, row.author])
  const { items, next_cursor } = windowOf(rows, query, ({ id }) => id)
  return { items, next_cursor }
}

/** Returns a page of recommended posts. Those that the reader has already seen come last. */
export const rankedPage = (
  posts: PostRow[],
  query: Record<string, string>,
  idOf: (post: PostRow) => string | number,
) => ({
  ...freshPageOf(posts, { before: query.before, seen: query.refresh_seen }, idOf),
  refresh_applied: Boolean(query.refresh_seed),
})

/**
 * Returns one page of a list in the writing community. If `mine` is set, the list contains what the reader has
 * written or marked there, otherwise all posts of a kind.
 */
export function communityPage(call: OpenCall) {
  const { store, query } = call
  if (query.mine) {
    // A post can appear several times in a list, for example once for each comment of the reader. So each row is
    // found by two ids: that of the post and that of the comment. The page can start at one of the reader's own
    // posts, the `anchor`. The row of such a post has the id of the post twice.
    const anchor = `${query.anchor}-${query.anchor}`
    return windowOf(recordsOf(call), { ...query, anchor }, ({ id, activity_id }) => `${id}-${activity_id}`)
  }
  const all = postsOfKind(store, query.kind)
  for (const post of all) updateHelpState(store, post)
  const posts = all.filter(helpFilters[query.help_filter] ?? (() => true))
  const page = isRecommendation(query) ? recommendedPage(call, posts) : windowOf(posts, query, ({ id }) => id)
  return { ...page, items: page.items.map((post) => listedPost(store, post)) }
}

/**
 * Returns whether the request is for recommendations. The request for the first page has `refresh`. Requests for
 * further pages have a cursor in `before`, and only the cursors of recommendations contain a `~`.
 */
const isRecommendation = ({ refresh, before }: Record<string, string>) => refresh || before?.includes('~')

/**
 * Returns a page of manuscripts, beginning with those that the reader has not seen yet. `previous_lead` is the
 * manuscript at the top of the last recommendations. It counts as seen, so that another manuscript is at the top now.
 */
function recommendedPage({ store, user, query }: OpenCall, posts: PostRow[]) {
  const isSeen = ({ id }: PostRow) => store.seenManuscripts[`${user?.id}:${id}`]
  const seen = [query.seen, query.previous_lead, ...posts.filter(isSeen).map(({ id }) => id)]
  return freshPageOf(posts, { before: query.before, seen: seen.filter(Boolean).join() }, ({ id }) => id)
}
