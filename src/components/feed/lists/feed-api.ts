import type { ApiReply } from '@/api/records/reply'
import type { QueryValues } from '@/platform/address'

type LoadPage<Cursor extends unknown[]> = (...args: [...Cursor, fields: QueryValues]) => Promise<ApiReply>
/**
 * Loads a list that has no pages. `seed` is a random text, new for each refresh, so that the service can send other
 * rows. It is missing when the feed loads for the first time.
 */
type LoadWholeList = (seed?: string) => Promise<ApiReply>

/**
 * The API calls of the feed. The app and the website send them in different ways, so each passes its own functions.
 */
export interface FeedApi {
  /** Loads a page of articles, together with some works of other users. */
  articlesAndWorks: LoadPage<[page: number, before: string]>
  topics: LoadPage<[before: string]>
  circle: LoadPage<[before: string]>
  homePins: LoadWholeList
  circlePins: LoadWholeList
  tipsAndCalls: LoadWholeList
  banners: LoadWholeList
  /**
   * Set this if pinned rows of the same priority already arrive in the order in which they should be shown. Otherwise
   * the newest row comes first.
   */
  keepsPinOrder?: boolean
}
