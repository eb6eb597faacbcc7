import { getStorage, removeStorage, setStorage, storageKeys } from '@/platform/storage'

export const CACHE_TTL = { SHORT: 60_000, MEDIUM: 300_000, LONG: 900_000, VERY_LONG: 3_600_000 }

/**
 * Whether `time` is less than `ttl` milliseconds ago. A time in the future does not count: the device's clock was
 * wrong when it was stored.
 */
export function isRecent(time: number, ttl: number) {
  const age = Date.now() - time
  return age >= 0 && age < ttl
}

interface CacheEntry<T> {
  data?: T
  timestamp?: number
}

interface LoadOptions<T> {
  ttl?: number
  forceRefresh?: boolean
  onSuccess?(data: T): void
  /** Called if the data cannot be loaded. `stale` is the cached data, however old it is, or null. */
  onError?(error: unknown, stale: T | null): void
}

function trySafely(action: () => void) {
  try {
    action()
    return true
  } catch {
    return false
  }
}

/**
 * Stores data of the service on the device, so that a page can show it again while it is recent, or if loading it
 * fails.
 *
 * If the device is full, cached data is deleted to make room. This only works for pages that are listed in
 * `platform/storage-space.ts`.
 */
export class PageCache {
  constructor(private readonly pageName: string) {
    if (!pageName) throw new Error('A page cache needs the name of its page')
  }

  makeKey(key: string) {
    return `${this.pageName}_${key}`
  }

  /** Returns the cached data, however old it is, or null. */
  get<T>(key: string): T | null {
    return this.read<T>(key).data ?? null
  }

  set(key: string, data: unknown) {
    return trySafely(() => setStorage(this.makeKey(key), { data, timestamp: Date.now() }))
  }

  isValid(key: string, ttl = CACHE_TTL.MEDIUM) {
    const { timestamp } = this.read(key)
    return !!timestamp && isRecent(timestamp, ttl)
  }

  remove(key: string) {
    return trySafely(() => removeStorage(this.makeKey(key)))
  }

  clear() {
    return trySafely(() =>
      storageKeys().forEach((key) => key.startsWith(this.pageName) && removeStorage(key)),
    )
  }

  async load<T>(key: string, fetchData: () => Promise<T>, options: LoadOptions<T> = {}): Promise<T> {
    const { ttl, forceRefresh, onSuccess, onError } = options
    const cached = this.get<T>(key)
    if (!forceRefresh && cached !== null && this.isValid(key, ttl)) {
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
