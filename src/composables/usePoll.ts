import { onScopeDispose, readonly, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { hasLoginToken } from '@/shell/login-gates'

export interface PollOptions<Reply> {
  /** Called with each reply. Returns true to end the polling. Not called after `stop`. */
  handleReply: (reply: Reply) => boolean | void
  /** The pause between a reply and the next request. */
  intervalMs: MaybeRefOrGetter<number>
  /** Sends the next request on time even if the last one has no reply yet. */
  canOverlap?: boolean
  /** The pause before the first request. */
  delayMs?: number
  timeLimitMs?: MaybeRefOrGetter<number>
  maxRequests?: number
}

const sleep = (time: number, { signal }: AbortController) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer)
      signal.removeEventListener('abort', end)
      resolve()
    }
    const timer = setTimeout(end, time)
    signal.addEventListener('abort', end)
  })

/**
 * Sends a request again and again until `handleReply` returns true or a limit is reached. Failed requests are ignored. The
 * polling pauses while the user is signed out, and ends when the component is unmounted.
 */
export function usePoll<Reply, Args extends unknown[]>(
  request: (...args: Args) => Promise<Reply>,
  {
    handleReply,
    intervalMs,
    canOverlap = false,
    delayMs = 0,
    timeLimitMs = Infinity,
    maxRequests = Infinity,
  }: PollOptions<Reply>,
) {
  const polling = ref(false)
  let run = new AbortController()
  let isUnmounted = false

  function stop() {
    run.abort()
    polling.value = false
  }
  onScopeDispose(() => {
    isUnmounted = true
    stop()
  }, true)

  /** Resolves when the polling has ended. If an earlier polling is still running, it is stopped first. */
  async function start(...args: Args): Promise<'done' | 'limit' | 'stopped'> {
    stop()
    if (isUnmounted) return 'stopped'
    const thisRun = (run = new AbortController())
    polling.value = true
    const deadline = Date.now() + toValue(timeLimitMs)
    const hadLogin = hasLoginToken()
    let done = false

    async function sendRequest() {
      // Without a login each request would open the login page again.
      if (hadLogin && !hasLoginToken()) return
      try {
        const reply = await request(...args)
        if (thisRun.signal.aborted || !handleReply(reply)) return
        done = true
        stop()
      } catch {
        // A failed request is ignored: the loop below sends the next one.
      }
    }

    if (delayMs) await sleep(delayMs, thisRun)
    for (let count = 1; !thisRun.signal.aborted; count++) {
      const sent = sendRequest()
      if (!canOverlap) await sent
      if (thisRun.signal.aborted) break
      const pauseMs = toValue(intervalMs)
      // Check the time limit before the pause. If the phone sleeps during the pause, the time may be over when it
      // wakes up, although the result is ready. A check after the pause would end the polling without loading this
      // result.
      const isLimitReached = count >= maxRequests || Date.now() + pauseMs >= deadline
      await sleep(pauseMs, thisRun)
      if (isLimitReached && !thisRun.signal.aborted) {
        stop()
        return 'limit'
      }
    }
    return done ? 'done' : 'stopped'
  }

  return { polling: readonly(polling), start, stop }
}
