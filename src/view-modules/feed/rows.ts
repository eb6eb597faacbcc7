import type { WritingFeature, WritingPost, WritingSourceItem } from '@/api/records/writing-community'
import { numberOrZero } from '@/api/replies'
import { writingCallDate } from './call-date'
import { isOwnWork, lanes, mixWritingRecommendation, rankWritingSupplements, type FeedRow } from './mix'
import type { SupplementContext } from './supplements'

type AnyRecord = WritingSourceItem & WritingPost & WritingFeature

/** A row of the home feed: a record of the service that knows its place and its look. */
export type HomeRow = FeedRow &
  Partial<Omit<AnyRecord, 'id' | 'layout'>> & {
    id: AnyRecord['id']
    /** Characters are shown as such; a post tells how it is laid out. */
    layout?: 'oc' | AnyRecord['layout']
    isHomePin?: boolean
    isPinned?: boolean
    /** The day on which a call closes; empty for one that is open-ended. */
    callDate?: string
    /** Where a post is shown with those of its layout: the first ones, and how many there are. */
    pictures?: string[]
    picture_count?: number
    /** A request for help of which the feed says so. */
    isUnanswered?: boolean
  }

type Post = Pick<WritingPost, 'kind' | 'id' | 'answer_id'>

export const isCirclePost = ({ kind }: Pick<FeedRow, 'kind'>) => kind === 'discussion' || kind === 'help'

export const circleRowKey = ({ kind, id, answer_id }: Post) =>
  kind === 'discussion' && Number(answer_id) ? `answer-${id}-${answer_id}` : `post-${id}`

const recordKey = ({ kind, id }: { kind?: string; id: unknown }) => `${kind}:${id}`
const priorityOf = ({ pin_priority }: Pick<HomeRow, 'pin_priority'>) => numberOrZero(pin_priority)

function withoutRepeats<Row extends FeedRow>(rows: Row[], known: readonly FeedRow[] = []): Row[] {
  const keys = new Set(known.map(({ key }) => key))
  return rows.filter(({ key }) => !keys.has(key) && keys.add(key))
}

const layoutOf = ({ kind, layout }: Pick<HomeRow, 'kind' | 'layout'>) =>
  kind === 'character' ? 'oc' : layout

// Rows get their keys once, when they arrive: a row that stays the same record is not drawn again.

/** Rows of the writing sources, without those that are there already. */
export const sourceRows = (items: WritingSourceItem[], known: HomeRow[] = []): HomeRow[] =>
  withoutRepeats(
    items.map((item) => ({ ...item, key: recordKey(item), isLegacy: true, layout: layoutOf(item) })),
    known,
  )

/** Topics, answers and requests for help, without those that are there already. */
export const postRows = (items: WritingPost[], known: HomeRow[] = []): HomeRow[] =>
  withoutRepeats(
    items.filter(isCirclePost).map((item) => ({ ...item, key: circleRowKey(item) })),
    known,
  )

export const circlePinRows = (items: WritingPost[]): HomeRow[] =>
  postRows(items).map((row) => ({ ...row, isPinned: true }))

/** The highest priority first, then the newest, unless pins of the same priority come as they are to stand. */
export const homePinRows = (items: (WritingPost & { isLegacy?: boolean })[], keepsOrder = false): HomeRow[] =>
  withoutRepeats(
    items
      .map((item) => ({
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

/** The calls that can still be answered. One without a deadline that can be read is open-ended. */
export function feedCalls(features: WritingFeature[], now = Date.now()): HomeRow[] {
  return features
    .filter(({ feature_kind, id, title }) => feature_kind === 'call' && Number(id) > 0 && title)
    .map((call) => {
      const { date = '', timestamp } = writingCallDate(call.deadline) ?? {}
      return { ...call, key: `feature-${call.id}`, callDate: date, callTimestamp: timestamp }
    })
    .filter(({ callTimestamp = Infinity }) => callTimestamp > now)
}

/** Tips and news, then the open calls. */
export const featureRows = (features: WritingFeature[], now?: number): HomeRow[] =>
  withoutRepeats([
    ...features
      .filter(({ feature_kind }) => feature_kind === 'tip' || feature_kind === 'platform')
      .map((feature) => ({ ...feature, key: `feature-${feature.id}` })),
    ...feedCalls(features, now),
  ]).map((row) => (priorityOf(row) > 0 ? { ...row, isHomePin: true } : row))

export interface RecommendedRows {
  pins: HomeRow[]
  posts: HomeRow[]
  /** Articles, and works of other users. */
  sources: HomeRow[]
  features: HomeRow[]
}

/** The feed of the section 推荐. */
export function recommendedRows(
  { pins, posts, sources, features }: RecommendedRows,
  previous: readonly string[],
  mix: number,
  context: SupplementContext,
): HomeRow[] {
  const top = withoutRepeats([...pins, ...features.filter(({ isHomePin }) => isHomePin)])
  // A pinned topic takes all its answers along.
  const taken = new Set([...pins.map(recordKey), ...top.map(({ key }) => key)])
  const isFree = (row: HomeRow) => !taken.has(row.key) && !taken.has(recordKey(row))
  const freeSources = sources.filter(isFree)
  const unpinned = features.filter((row) => !priorityOf(row))
  const isCall = ({ feature_kind }: HomeRow) => feature_kind === 'call'

  const queues: HomeRow[][] = []
  queues[lanes.articles] = freeSources.filter(({ kind }) => kind === 'article')
  queues[lanes.posts] = posts.filter(isFree)
  queues[lanes.works] = freeSources.filter(isOwnWork)
  queues[lanes.calls] = unpinned.filter(isCall)
  queues[lanes.guides] = unpinned.filter((row) => !isCall(row))
  for (const lane of [lanes.works, lanes.calls, lanes.guides])
    queues[lane] = rankWritingSupplements(queues[lane], lane, context)
  return mixWritingRecommendation(top, queues, previous, mix, context)
}

/** The list of the section 创作圈. */
export const circleRows = (pins: HomeRow[], posts: HomeRow[]): HomeRow[] => [
  ...pins,
  ...withoutRepeats(posts, pins),
]
