import type { SupplementContext } from './supplements'

/** The fields of a row that decide its position in the feed. */
export interface FeedRow {
  key: string
  kind?: string
  feature_kind?: string
  /**
   * True for articles and works (characters, worlds and stories), but not for posts of the writing community. The
   * service sends this field only for pinned rows. `articleAndWorkRows` sets it for other articles and works.
   */
  isLegacy?: boolean
  platform?: string
  /** The time at which a call for submissions closes, in milliseconds. */
  callTimestamp?: number
}

/**
 * The kinds of rows from which the feed is mixed. Each number is the index of the kind in `queues`, the lists of rows
 * that are passed to `mixWritingRecommendation`.
 *
 * Most rows are articles and posts. Works, calls for submissions and guides (tips and news) are supplements, which
 * appear between them now and then.
 */
export const lanes = { articles: 0, posts: 1, works: 2, calls: 3, guides: 4 } as const
type Lane = (typeof lanes)[keyof typeof lanes]
const primaryLanes: Lane[] = [lanes.articles, lanes.posts]
const supplementLanes: Lane[] = [lanes.works, lanes.calls, lanes.guides]

/**
 * Returns a number from 0 up to 1 that looks random, but is always the same for a seed and a key. So the feed keeps
 * its order when it is mixed again.
 */
export function writingMixRandom(seed: string, key: string): number {
  const text = `${seed}|${key}`
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  hash = Math.imul(hash ^ (hash >>> 16), 0x045d9f3b)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}

const workKinds = ['character', 'world', 'story']
export const isWork = ({ kind = '' }: Pick<FeedRow, 'kind'>) => workKinds.includes(kind)

/**
 * Sorts rows of one kind for the feed: works, calls for submissions, or guides. Rows that the reader has not seen yet
 * come first, then those that were shown longest ago.
 */
export function rankWritingSupplements<Row extends FeedRow>(
  rows: readonly Row[],
  lane: Lane,
  { seed, seen, nowInDays, preferredPlatform }: SupplementContext,
): Row[] {
  const countByKind: Record<string, number> = {}

  function relevanceOf({ kind = '', callTimestamp, platform }: Row) {
    if (lane === lanes.works) {
      const before = countByKind[kind] ?? 0
      countByKind[kind] = before + 1
      return 22 / (1 + before) + (kind === 'character' ? 7 : 0)
    }
    if (lane !== lanes.calls) return 0
    const days = callTimestamp === undefined ? -1 : callTimestamp / 86_400_000 - nowInDays
    return (days >= 0 && days <= 30 ? 10 * (1 - days / 31) : 0) + (platform === preferredPlatform ? 8 : 0)
  }

  return rows
    .map((row) => {
      const seenIndex = seen.indexOf(row.key)
      const novelty = seenIndex < 0 ? 99 : Math.floor(seenIndex / 2)
      return { row, novelty, score: relevanceOf(row) + 24 * writingMixRandom(seed, row.key) }
    })
    .sort(
      (one, other) =>
        other.novelty - one.novelty || other.score - one.score || (one.row.key < other.row.key ? -1 : 1),
    )
    .map(({ row }) => row)
}

/**
 * Mixes the feed. The pinned rows come first. The rows whose keys are in `previousKeys` were shown before: they
 * follow in the same order. Then come the other articles and posts. Now and then, a work, a call for submissions or a
 * guide is put between them. The same arguments always give the same feed.
 */
export function mixWritingRecommendation<Row extends FeedRow>(
  pins: readonly Row[],
  /** One list of rows for each kind, in this order: articles, posts, works, calls for submissions, guides. */
  queues: readonly (readonly Row[])[],
  previousKeys: readonly string[],
  /**
   * The weight of posts in the random choice between an article and a post, from 2 to 5. Articles always have the
   * weight 5, so with 5 the next row is as likely a post as an article.
   */
  postWeight: number,
  { seed, seen }: SupplementContext,
): Row[] {
  const byKey = new Map(queues.flat().map((row) => [row.key, row]))
  const mixedRows = [...new Set(previousKeys)].flatMap((key) => byKey.get(key) ?? [])
  const existingKeys = new Set(mixedRows.map(({ key }) => key))
  const remaining = queues.map((queue) => queue.filter(({ key }) => !existingKeys.has(key)).reverse())
  const primaryKeys = new Set(primaryLanes.flatMap((lane) => queues[lane].map(({ key }) => key)))

  /**
   * The number of articles and posts since the last supplement (a work, a call for submissions or a guide). The
   * higher it is, the more likely the next row is a supplement.
   */
  let rowsSinceSupplement = 0
  let supplementCount = 0
  let lastSupplement: Lane | undefined
  function countRow(lane: Lane) {
    if (primaryLanes.includes(lane)) return rowsSinceSupplement++
    supplementCount++
    rowsSinceSupplement = 0
    lastSupplement = lane
  }
  for (const row of mixedRows) countRow(primaryKeys.has(row.key) ? lanes.articles : supplementLaneOf(row))

  const primaryCount = primaryKeys.size
  const maxSupplements = Math.max(1, Math.floor(primaryCount / 3))
  const weights = [5, Math.min(Math.max(postWeight, 2), 5), 5, 4, 2]

  /**
   * Chooses one of the kinds in `candidates` at random, by weight, and adds its next row to the feed. Returns false
   * if none of these kinds has a row left.
   */
  function takeFrom(candidates: Lane[]) {
    let best: Lane | undefined
    let highest = -1
    for (const lane of candidates) {
      const first = remaining[lane].at(-1)
      if (!first) continue
      let weight = weights[lane]
      if (lane === lastSupplement) weight *= 0.55
      if (supplementLanes.includes(lane) && seen.includes(first.key)) weight *= 0.7
      const draw = writingMixRandom(seed, `${mixedRows.length}:${lane}`) ** (1 / weight)
      if (draw > highest) [best, highest] = [lane, draw]
    }
    if (best === undefined) return false
    mixedRows.push(remaining[best].pop()!)
    countRow(best)
    return true
  }

  function isTimeForSupplement() {
    if (supplementCount >= maxSupplements || rowsSinceSupplement < 2) return false
    const chance = Math.min(0.72, 0.25 + 0.14 * (rowsSinceSupplement - 2))
    return writingMixRandom(seed, `slot:${mixedRows.length}`) < chance
  }

  while (primaryLanes.some((lane) => remaining[lane].length))
    if (!isTimeForSupplement() || !takeFrom(supplementLanes)) takeFrom(primaryLanes)
  if (!supplementCount && primaryCount < 3) takeFrom(supplementLanes)
  return [...pins, ...mixedRows]
}

function supplementLaneOf({ feature_kind, isLegacy }: FeedRow): Lane {
  if (feature_kind === 'call') return lanes.calls
  return isLegacy ? lanes.works : lanes.guides
}
