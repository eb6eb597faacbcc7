import { parseJson } from '@/platform/json'
import { getStorage, setStorage } from '@/platform/storage'
import { isWork, type FeedRow } from './mix'

interface Account {
  id?: unknown
  user_id?: unknown
}

/**
 * These values decide which works and calls for submissions the feed shows, and where. They stay the same until the
 * feed is refreshed.
 */
export interface SupplementContext {
  /** Every random decision in the feed depends on `seed`, so the same seed always gives the same feed. */
  seed: string
  /** Keys of works and calls for submissions that were shown before, the latest first. */
  seen: string[]
  /** The website or app whose call for submissions the user opened last. The feed prefers its other calls. */
  preferredPlatform: string
  /** The current time in days since 1970, with decimals. */
  nowInDays: number
}

const maxSeen = 64

export const firstUniqueValues = <T>(values: T[], limit: number) => [...new Set(values)].slice(0, limit)

export const storedAccount = (): Account => parseJson(getStorage('user') || getStorage('userInfo')) || {}

/** Identifies the user in storage keys, because several users may share the device. */
export const accountKey = ({ id, user_id }: Account) => Number(id || user_id) || 'guest'

export const writingSupplementStorageKey = (account = storedAccount()) =>
  `writing-supplements:${accountKey(account)}`

export function writingSupplementContext(seed = '', account = storedAccount()): SupplementContext {
  const memory = getStorage(writingSupplementStorageKey(account)) || {}
  return {
    seed,
    seen: Array.isArray(memory.seen) ? memory.seen.slice(0, maxSeen) : [],
    preferredPlatform: typeof memory.preferredPlatform === 'string' ? memory.preferredPlatform : '',
    nowInDays: Date.now() / 86_400_000,
  }
}

/**
 * Remembers on the device which works and calls for submissions were shown. `preferredPlatform` is set when the user
 * opens a call: it is the website or app that is looking for texts.
 */
export function storeWritingSupplements(
  rows: readonly FeedRow[],
  preferredPlatform = '',
  account = storedAccount(),
) {
  const before = writingSupplementContext('', account)
  const shown = rows.filter((row) => isWork(row) || row.feature_kind === 'call').map(({ key }) => key)
  try {
    setStorage(writingSupplementStorageKey(account), {
      seen: firstUniqueValues([...shown, ...before.seen], maxSeen),
      preferredPlatform: preferredPlatform || before.preferredPlatform,
    })
  } catch {
    // The device is full, so the app cannot remember that these rows were shown. The next feed may show them again.
  }
}

/**
 * Returns the fields that tell the service which works to leave out, and where the next page of each kind of work
 * begins.
 */
export function writingOcFeedParams({ seed, seen }: SupplementContext, cursors: Record<string, string> = {}) {
  const works = seen.filter((key) => /^(character|world|story):/.test(key))
  return {
    oc_mix: '1',
    refresh_seed: seed,
    oc_seen: works.join(','),
    ...Object.fromEntries(Object.entries(cursors).map(([kind, cursor]) => [`oc_${kind}_before`, cursor])),
  }
}

/** Returns for each kind of work where its next page begins, or `end` if there is none. */
export function writingOcCursors(
  sources: Record<string, { ready?: boolean; next_cursor?: string | null } | undefined>,
): Record<string, string> {
  const cursors: Record<string, string> = {}
  for (const kind of ['character', 'world', 'story']) {
    const source = sources[kind]
    // Not `next_cursor !== undefined`: in the writing community, null has already been replaced by undefined.
    if (source?.ready && 'next_cursor' in source) cursors[kind] = source.next_cursor || 'end'
  }
  return cursors
}
