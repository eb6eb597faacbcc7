import type { ApiReply } from '@/api/records/reply'
import type { QueryValues } from '@/platform/address'

type Page<Cursor extends unknown[]> = (...asked: [...Cursor, fields: QueryValues]) => Promise<ApiReply>
/** Comes all at once; a refresh names its seed. */
type Whole = (seed?: string) => Promise<ApiReply>

/** What a feed asks for. Each place that shows it has a way of its own to the service. */
export interface FeedCalls {
  sources: Page<[page: number, before: string]>
  topics: Page<[before: string]>
  circle: Page<[before: string]>
  homePins: Whole
  circlePins: Whole
  features: Whole
  banners: Whole
  /** Pins of the same priority come as they are to stand. */
  keepsPinOrder?: boolean
}
