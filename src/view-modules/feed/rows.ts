import type { WritingFeature, ListedPost, FeedEntry } from '@/api/records/writing-community'
import { numberOrZero } from '@/api/replies'
import { writingCallDate } from './call-deadline'
import { isWork, lanes, mixWritingRecommendation, rankWritingSupplements, type FeedRow } from './mix'
import type { SupplementContext } from './supplements'

type AnyRecord = FeedEntry & ListedPost & WritingFeature

/**
 * A row of the home feed: a record of the service, with a key and with the fields that decide its position and
 * layout.
 */
export type HomeRow = FeedRow &
  Partial<Omit<AnyRecord, 'id' | 'layout'>> & {
    id: AnyRecord['id']
    /** `oc` for characters. For posts, a record with the title and the pictures that the feed shows. */
    layout?: 'oc' | AnyRecord['layout']
    isHomePin?: boolean
    isPinned?: boolean
    /** The day on which a call for submissions closes, or empty if it has no deadline. */
    callDate?: string
    /** The first pictures of a post, if its layout shows any. `picture_count` is the number of all its pictures. */
    pictures?: string[]
    picture_count?: number
    /** Whether the feed marks the post as a request for help that nobody has answered yet. */
    isUnanswered?: boolean
  }

type Post = Pick<ListedPost, 'kind' | 'id' | 'answer_id'>

export const isCirclePost = ({ kind }: Pick<FeedRow, 'kind'>) => kind === 'discussion' || kind === 'help'

export const circleRowKey = ({ kind, id, answer_id }: Post) =>
  kind === 'discussion' && Number(answer_id) ? `answer-${id}-${answer_id}` : `post-${id}`

const recordKey = ({ kind, id }: { kind?: string; id: unknown }) => `${kind}:${id}`
const priorityOf = ({ pin_priority }: Pick<HomeRow, 'pin_priority'>) => numberOrZero(pin_priority)

function withoutRepeats<Row extends FeedRow>(rows: Row[], existingRows: readonly FeedRow[] = []): Row[] {
  const keys = new Set(existingRows.map(({ key }) => key))
  return rows.filter(({ key }) => !keys.has(key) && keys.add(key))
}

const layoutOf = ({ kind, layout }: Pick<HomeRow, 'kind' | 'layout'>) =>
  kind === 'character' ? 'oc' : layout

// The functions below create a new object for each row, to add its `key`. Vue renders every new object again. So call
// them once, when the rows arrive, and not each time the rows are put in order by `recommendedRows`.

/** Turns articles and works into rows, except for those that are in `existingRows` already. */
export const articleAndWorkRows = (items: FeedEntry[], existingRows: HomeRow[] = []): HomeRow[] =>
  withoutRepeats(
    items.map((item) => ({ ...item, key: recordKey(item), isLegacy: true, layout: layoutOf(item) })),
    existingRows,
  )

/** Turns topics, answers and requests for help into rows, except for those that are in `existingRows` already. */
export const postRows = (items: ListedPost[], existingRows: HomeRow[] = []): HomeRow[] =>
  withoutRepeats(
    items.filter(isCirclePost).map((item) => ({ ...item, key: circleRowKey(item) })),
    existingRows,
  )

export const circlePinRows = (items: ListedPost[]): HomeRow[] =>
  postRows(items).map((row): HomeRow => ({ ...row, isPinned: true }))

/**
 * Returns the pinned rows of the home feed, the highest priority first. Rows with the same priority are sorted from
 * new to old, unless `keepsOrder` is set.
 */
export const homePinRows = (items: (ListedPost & { isLegacy?: boolean })[], keepsOrder = false): HomeRow[] =>
  withoutRepeats(
    items
      .map((item): HomeRow => ({
        ...item,
        key: isCirclePost(item) ? circleRowKey(item) : recordKey(item),
        layout: layoutOf(item),
        isHomePin: true,
      }))
      .sort(
        (one, other) =>
          priorityOf(other) - priorityOf(one) || (keepsOrder ? 0 : Number(other.id) - Number(one.id)),
      ),
  )

/** Returns the calls for submissions that are still open. A call without a valid deadline never closes. */
export function feedCalls(features: WritingFeature[], now = Date.now()): HomeRow[] {
  return features
    .filter(({ feature_kind, id, title }) => feature_kind === 'call' && Number(id) > 0 && title)
    .map((call): HomeRow => {
      const { date = '', timestamp } = writingCallDate(call.deadline) ?? {}
      return { ...call, key: `feature-${call.id}`, callDate: date, callTimestamp: timestamp }
    })
    .filter(({ callTimestamp = Infinity }) => callTimestamp > now)
}

/** Returns tips and news, then the open calls for submissions. Rows with a priority are marked as pinned. */
export const tipAndCallRows = (features: WritingFeature[], now?: number): HomeRow[] =>
  withoutRepeats([
    ...features
      .filter(({ feature_kind }) => feature_kind === 'tip' || feature_kind === 'platform')
      .map((feature) => ({ ...feature, key: `feature-${feature.id}` })),
    ...feedCalls(features, now),
  ]).map((row): HomeRow => (priorityOf(row) > 0 ? { ...row, isHomePin: true } : row))

export interface RecommendedLists {
  pins: HomeRow[]
  posts: HomeRow[]
  /** Articles, and the characters, worlds and stories that users have shared. */
  articlesAndWorks: HomeRow[]
  /** Writing tips, news and calls for submissions. */
  tipsAndCalls: HomeRow[]
}

/** Returns the feed of the section 推荐. `previousKeys` are the keys of the rows that were shown before. */
export function recommendedRows(
  { pins, posts, articlesAndWorks, tipsAndCalls }: RecommendedLists,
  previousKeys: readonly string[],
  postWeight: number,
  context: SupplementContext,
): HomeRow[] {
  const top = withoutRepeats([...pins, ...tipsAndCalls.filter(({ isHomePin }) => isHomePin)])
  // Pinned rows must not appear again further down in the feed. `recordKey` contains the id of the topic, even for an
  // answer, so the answers to a pinned topic do not appear either.
  const pinnedKeys = new Set([...pins.map(recordKey), ...top.map(({ key }) => key)])
  const isNotPinned = (row: HomeRow) => !pinnedKeys.has(row.key) && !pinnedKeys.has(recordKey(row))
  const unpinnedArticlesAndWorks = articlesAndWorks.filter(isNotPinned)
  const unpinnedTipsAndCalls = tipsAndCalls.filter((row) => !priorityOf(row))
  const isCall = ({ feature_kind }: HomeRow) => feature_kind === 'call'

  const queues: HomeRow[][] = []
  queues[lanes.articles] = unpinnedArticlesAndWorks.filter(({ kind }) => kind === 'article')
  queues[lanes.posts] = posts.filter(isNotPinned)
  queues[lanes.works] = unpinnedArticlesAndWorks.filter(isWork)
  queues[lanes.calls] = unpinnedTipsAndCalls.filter(isCall)
  queues[lanes.guides] = unpinnedTipsAndCalls.filter((row) => !isCall(row))
  for (const lane of [lanes.works, lanes.calls, lanes.guides])
    queues[lane] = rankWritingSupplements(queues[lane], lane, context)
  return mixWritingRecommendation(top, queues, previousKeys, postWeight, context)
}

export const circleRows = (pins: HomeRow[], posts: HomeRow[]): HomeRow[] => [
  ...pins,
  ...withoutRepeats(posts, pins),
]
