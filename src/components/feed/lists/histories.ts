import { createRefreshHistory } from '@/view-modules/feed/refresh-history'

/** Tells the service where the next page of articles begins. */
export interface ArticleCursor {
  page: number
  before: string
}

/**
 * Remembers which rows of each list the user has seen, so that a refresh shows others. Keep this object when the
 * lists are created again, and create a new one for another user.
 */
export const createFeedHistories = () => ({
  articles: createRefreshHistory<ArticleCursor>(),
  topics: createRefreshHistory<string>(),
  circle: createRefreshHistory<string>(),
})
export type FeedHistories = ReturnType<typeof createFeedHistories>
