import { createRefreshHistory } from '@/view-modules/feed/refresh-history'

/** Where the list of articles goes on. */
export interface ArticleCursor {
  page: number
  before: string
}

/** What the reader has seen of each list. It outlives them, and ends with the login. */
export const createHistories = () => ({
  articles: createRefreshHistory<ArticleCursor>(),
  topics: createRefreshHistory<string>(),
  circle: createRefreshHistory<string>(),
})
export type Histories = ReturnType<typeof createHistories>
