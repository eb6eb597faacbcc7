import { createRefreshHistory } from '@/view-modules/feed/refresh-history'

/** Tells the service where the next page of articles begins. */
export interface ArticleCursor {
  page: number
  before: string
}

/**
 * What the user has seen of each list, so that a refresh shows something new. Keep it when the lists are built again,
 * and create a new one for another user.
 */
export const createHistories = () => ({
  articles: createRefreshHistory<ArticleCursor>(),
  topics: createRefreshHistory<string>(),
  circle: createRefreshHistory<string>(),
})
export type Histories = ReturnType<typeof createHistories>
