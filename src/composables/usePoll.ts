import { onScopeDispose, readonly, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { hasLoginToken } from '@/shell/login-gates'

export interface PollOptions<Reply> {
  /** Looks at a reply; true ends the polling. Hears of nothing that arrives after `stop`. */
  isDone: (reply: Reply) => boolean | void
  /** Milliseconds from the end of one check to the start of the next. */
  every: MaybeRefOrGetter<number>
  /** Counts them from start to start: an answer that is still out keeps no other waiting. */
  overlaps?: boolean
  /** Milliseconds before the first check. */
  delay?: number
  /** Milliseconds from the start after which it gives up. */
  timeLimit?: MaybeRefOrGetter<number>
  /** Checks after which it gives up. */
  countLimit?: number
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
 * Asks until it is done. A failed check is no answer: the next one follows. Waits while its login has ended, and ends
 * with its component.
 */
export function usePoll<Reply, Args extends unknown[]>(
  ask: (...args: Args) => Promise<Reply>,
  {
    isDone,
    every,
    overlaps = false,
    delay = 0,
    timeLimit = Infinity,
    countLimit = Infinity,
  }: PollOptions<Reply>,
) {
  const polling = ref(false)
  let run = new AbortController()
  let isOver = false

  function stop() {
    run.abort()
    polling.value = false
  }
  onScopeDispose(() => {
    isOver = true
    stop()
  }, true)

  /** Resolves with the way it ended. Starting again stops the run before. */
  async function start(...args: Args): Promise<'done' | 'limit' | 'stopped'> {
    stop()
    if (isOver) return 'stopped'
    const own = (run = new AbortController())
    polling.value = true
    const end = Date.now() + toValue(timeLimit)
    const hadLogin = hasLoginToken()
    let done = false

    async function look() {
      // Each refusal would open the login page again for whoever has left it.
      if (hadLogin && !hasLoginToken()) return
      try {
        const reply = await ask(...args)
        if (own.signal.aborted || !isDone(reply)) return
        done = true
        stop()
      } catch {
        // Asked again below.
      }
    }

    if (delay) await sleep(delay, own)
    for (let count = 1; !own.signal.aborted; count++) {
      const looked = look()
      if (!overlaps) await looked
      if (own.signal.aborted) break
      const wait = toValue(every)
      // Judged before the wait: a phone that slept through it looks at the answer once more.
      const over = count >= countLimit || Date.now() + wait >= end
      await sleep(wait, own)
      if (over && !own.signal.aborted) {
        stop()
        return 'limit'
      }
    }
    return done ? 'done' : 'stopped'
  }

  return { polling: readonly(polling), start, stop }
}
