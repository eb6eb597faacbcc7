import type { FeedHistories } from '@/components/feed/lists/histories'
import { writingFrontHistory } from '@/view-modules/feed/seen-posts'
import { createRefreshHistory } from '@/view-modules/feed/refresh-history'

const maxTopRowIds = 12

/**
 * Remembers which rows of a list the reader has seen, and which row was at the top after each refresh. The next
 * refresh sends both to the service, so that it returns other rows. They are kept in the session storage, because the
 * website loads a new page for each post.
 */
function historyOf<Cursor>(source: string) {
  const topRowIds = (newIds?: string[]) => writingFrontHistory(`${source}:leaders`, newIds, maxTopRowIds)
  return {
    ...createRefreshHistory<Cursor>(),
    rememberSeen: (ids: string[]) => void writingFrontHistory(source, ids),
    rememberLead: (id?: string) => void topRowIds(id === undefined ? [] : [id]),
    refreshParams: (seed: string) => ({
      refresh_seed: seed,
      refresh_seen: writingFrontHistory(source),
      refresh_leads: topRowIds(),
    }),
  }
}

export const createFrontHistories = (): FeedHistories => ({
  articles: historyOf('articles'),
  topics: historyOf('topics'),
  circle: historyOf('circle'),
})
