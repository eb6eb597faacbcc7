import { parseJson } from '@/platform/json'
import { getStorage, setStorage } from '@/platform/storage'
import { isOwnWork, type FeedRow } from './mix'

interface Account {
  id?: unknown
  user_id?: unknown
}

/** What one mixing of the feed goes by. */
export interface SupplementContext {
  /** Of all its draws. */
  seed: string
  /** Keys of works and calls that were shown before, the latest first. */
  seen: string[]
  /** Of the call that the user has opened last. */
  preferredPlatform: string
  /** Days since 1970, with the fraction of the day. */
  today: number
}

const mostSeen = 64

/** Each once, in the place where it stands first. */
export const firstOfEach = <T>(values: T[], limit: number) => [...new Set(values)].slice(0, limit)

export const storedAccount = (): Account => parseJson(getStorage('user') || getStorage('userInfo')) || {}

/** By which the device tells its readers apart. */
export const accountKey = ({ id, user_id }: Account) => Number(id || user_id) || 'guest'

export const writingSupplementStorageKey = (account = storedAccount()) =>
  `writing-supplements:${accountKey(account)}`

export function writingSupplementContext(seed = '', account = storedAccount()): SupplementContext {
  const memory = getStorage(writingSupplementStorageKey(account)) || {}
  return {
    seed,
    seen: Array.isArray(memory.seen) ? memory.seen.slice(0, mostSeen) : [],
    preferredPlatform: typeof memory.preferredPlatform === 'string' ? memory.preferredPlatform : '',
    today: Date.now() / 86_400_000,
  }
}

/** Remembers on the device which works and calls were shown, and the platform of a call that was opened. */
export function storeWritingSupplements(
  rows: readonly FeedRow[],
  preferredPlatform = '',
  account = storedAccount(),
) {
  const before = writingSupplementContext('', account)
  const shown = rows.filter((row) => isOwnWork(row) || row.feature_kind === 'call').map(({ key }) => key)
  try {
    setStorage(writingSupplementStorageKey(account), {
      seen: firstOfEach([...shown, ...before.seen], mostSeen),
      preferredPlatform: preferredPlatform || before.preferredPlatform,
    })
  } catch {
    // The next feed may show them once more.
  }
}

/** Tells the service which works to leave out, and where the pages before have ended. */
export function writingOcFeedParams({ seed, seen }: SupplementContext, cursors: Record<string, string> = {}) {
  const works = seen.filter((key) => /^(character|world|story):/.test(key))
  return {
    oc_mix: '1',
    refresh_seed: seed,
    oc_seen: works.join(','),
    ...Object.fromEntries(Object.entries(cursors).map(([kind, cursor]) => [`oc_${kind}_before`, cursor])),
  }
}

/** Where each kind of work goes on, by kind. */
export function writingOcCursors(
  sources: Record<string, { ready?: boolean; next_cursor?: string | null } | undefined>,
): Record<string, string> {
  const cursors: Record<string, string> = {}
  for (const kind of ['character', 'world', 'story']) {
    const source = sources[kind]
    if (source?.ready && source.next_cursor !== undefined) cursors[kind] = source.next_cursor || 'end'
  }
  return cursors
}
