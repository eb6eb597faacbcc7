import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'

export const CACHE_TTL = { SHORT: 60_000, MEDIUM: 300_000, LONG: 900_000, VERY_LONG: 3_600_000 }

/** A time that lies ahead is none: the clock was wrong. */
export function isRecent(time: number, ttl: number) {
  const age = Date.now() - time
  return age >= 0 && age < ttl
}

interface CacheEntry<T> {
  data?: T
  timestamp?: number
}

interface LoadOptions<T> {
  duration?: number
  forceRefresh?: boolean
  onSuccess?(data: T): void
  /** With what is still cached, however old, or null. */
  onError?(error: unknown, stale: T | null): void
}

function succeeds(action: () => void) {
  try {
    action()
    return true
  } catch {
    return false
  }
}

/**
 * What a page has loaded, kept on the device: shown again while fresh, and in place of a failed reload. On a full device
 * it gives way, for which `platform/room.ts` knows the names of the pages.
 */
export class PageCache {
  constructor(private readonly page: string) {
    if (!page) throw new Error('A page cache needs the name of its page')
  }

  makeKey(key: string) {
    return `${this.page}_${key}`
  }

  /** However old it is; null when there is none. */
  get<T>(key: string): T | null {
    return this.read<T>(key).data ?? null
  }

  set(key: string, data: unknown) {
    return succeeds(() => setStorage(this.makeKey(key), { data, timestamp: Date.now() }))
  }

  isValid(key: string, ttl = CACHE_TTL.MEDIUM) {
    const { timestamp } = this.read(key)
    return !!timestamp && isRecent(timestamp, ttl)
  }

  remove(key: string) {
    return succeeds(() => removeStorage(this.makeKey(key)))
  }

  /** Everything stored under a name that begins with the page's. */
  clear() {
    return succeeds(() => storageKeys().forEach((key) => key.startsWith(this.page) && removeStorage(key)))
  }

  async load<T>(key: string, fetchData: () => Promise<T>, options: LoadOptions<T> = {}): Promise<T> {
    const { duration, forceRefresh, onSuccess, onError } = options
    const cached = this.get<T>(key)
    if (!forceRefresh && cached !== null && this.isValid(key, duration)) {
      onSuccess?.(cached)
      return cached
    }
    let data: T
    try {
      data = await fetchData()
    } catch (error) {
      const stale = this.get<T>(key)
      onError?.(error, stale)
      if (stale === null) throw error
      return stale
    }
    if (data !== null && data !== undefined) this.set(key, data)
    onSuccess?.(data)
    return data
  }

  private read<T>(key: string): CacheEntry<T> {
    try {
      return getStorage<CacheEntry<T>>(this.makeKey(key)) || {}
    } catch {
      return {}
    }
  }
}
