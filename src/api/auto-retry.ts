import { promiseTimeout } from '@vueuse/core'
import { containsAny, retryKeywords } from './failure-keywords'

interface RetryOptions {
  maxRetries?: number
  /** The pause before each retry, in milliseconds. */
  retryDelay?: number
  onRetry?: (retry: number, message: string | undefined) => void
  /** Prevents double submission: while a call with this key is running, another one with the same key is rejected. */
  dedupeKey?: string
}

const keyLifetimeMs = 300_000
const runningKeys = new Map<string, ReturnType<typeof setTimeout>>()

/**
 * Locks the `dedupeKey` of a call until the returned function is called, or for 300 s at most. Throws if the key is
 * already locked.
 */
function lockKey(key: string) {
  if (runningKeys.has(key)) throw new Error('请勿重复提交')
  const timer = setTimeout(() => release(), keyLifetimeMs)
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

/**
 * Retries a call that failed because of the network. Do not use it for calls that cost credits: the service may have
 * received the first request, and would charge the user twice.
 */
export async function withAutoRetry<T>(
  call: () => Promise<T>,
  { maxRetries = 2, retryDelay = 3000, onRetry, dedupeKey }: RetryOptions = {},
): Promise<T> {
  const release = dedupeKey ? lockKey(dedupeKey) : undefined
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

/**
 * Tries a call up to three times, a second apart, for lists that a page cannot do without. An expired login (401) is
 * not retried.
 */
export async function tryThreeTimes<T>(call: () => Promise<T>): Promise<T> {
  for (let retriesLeft = 2; ; retriesLeft--) {
    try {
      return await call()
    } catch (error: any) {
      if (!retriesLeft || error.response?.status === 401) throw error
      await promiseTimeout(1000)
    }
  }
}
