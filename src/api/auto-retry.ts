import { promiseTimeout } from '@vueuse/core'
import { containsAny, retryKeywords } from './failure-keywords'

interface RetryOptions {
  maxRetries?: number
  /** Milliseconds between two runs. */
  retryDelay?: number
  onRetry?: (retry: number, message: string | undefined) => void
  /** While a run with this key is on its way, another one fails at once. */
  dedupeKey?: string
}

const keyLifetime = 300_000
const runningKeys = new Map<string, ReturnType<typeof setTimeout>>()

/** Keeps the key for this run, for 300 s at most. Returns what gives it back. */
function holdKey(key: string) {
  if (runningKeys.has(key)) throw new Error('请勿重复提交')
  const timer = setTimeout(() => release(), keyLifetime)
  const release = () => {
    clearTimeout(timer)
    if (runningKeys.get(key) === timer) runningKeys.delete(key)
  }
  runningKeys.set(key, timer)
  return release
}

function canRetry(failure: any) {
  if (failure?.isBackendError) return false
  return (
    failure?.isNetworkError ||
    failure instanceof TypeError ||
    containsAny(String(failure?.message ?? ''), retryKeywords)
  )
}

/** Repeats a call that failed for lack of network. Not for one with a price: the first may have arrived. */
export async function withAutoRetry<T>(
  call: () => Promise<T>,
  { maxRetries = 2, retryDelay = 3000, onRetry, dedupeKey }: RetryOptions = {},
): Promise<T> {
  const release = dedupeKey ? holdKey(dedupeKey) : undefined
  try {
    for (let retry = 1; ; retry++) {
      try {
        return await call()
      } catch (failure: any) {
        if (retry > maxRetries || !canRetry(failure)) throw failure
        onRetry?.(retry, failure?.message)
        await promiseTimeout(retryDelay)
      }
    }
  } finally {
    release?.()
  }
}

/** For lists that a page cannot do without: three tries, a second apart. Only a login that has ended stays ended. */
export async function threeTries<T>(call: () => Promise<T>): Promise<T> {
  for (let rest = 2; ; rest--) {
    try {
      return await call()
    } catch (error: any) {
      if (!rest || error.response?.status === 401) throw error
      await promiseTimeout(1000)
    }
  }
}
