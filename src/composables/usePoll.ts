import { onScopeDispose, readonly, ref, toValue, type MaybeRefOrGetter } from 'vue'

export interface PollOptions<Reply> {
  /** Looks at a reply; true ends the polling. Hears of nothing that arrives after `stop`. */
  isDone: (reply: Reply) => boolean | void
  /** Milliseconds from the end of one check to the start of the next. */
  every: MaybeRefOrGetter<number>
  /** Milliseconds before the first check. */
  delay?: number
  /** Milliseconds from the start after which it gives up. */
  timeLimit?: MaybeRefOrGetter<number>
  /** Checks after which it gives up. */
  countLimit?: number
}

const sleep = (time: number, { signal }: AbortController) =>
  new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, time)
    signal.addEventListener('abort', () => resolve(clearTimeout(timer)), { once: true })
  })

/** Asks until it is done. A failed check is no answer: the next one follows. Ends with its component. */
export function usePoll<Reply, Args extends unknown[]>(
  ask: (...args: Args) => Promise<Reply>,
  { isDone, every, delay = 0, timeLimit = Infinity, countLimit = Infinity }: PollOptions<Reply>,
) {
  const polling = ref(false)
  let run = new AbortController()

  function stop() {
    run.abort()
    polling.value = false
  }
  onScopeDispose(stop, true)

  /** Resolves with the way it ended. Starting again stops the run before. */
  async function start(...args: Args): Promise<'done' | 'limit' | 'stopped'> {
    stop()
    const own = (run = new AbortController())
    polling.value = true
    const end = Date.now() + toValue(timeLimit)
    if (delay) await sleep(delay, own)

    for (let count = 1; !own.signal.aborted; count++) {
      let done: boolean | void = false
      try {
        const reply = await ask(...args)
        done = !own.signal.aborted && isDone(reply)
      } catch {
        // Asked again below.
      }
      if (own.signal.aborted) break
      if (done) {
        stop()
        return 'done'
      }
      const wait = toValue(every)
      // Judged before the wait: a phone that slept through it looks at the answer once more.
      const over = count >= countLimit || Date.now() + wait >= end
      await sleep(wait, own)
      if (over && !own.signal.aborted) {
        stop()
        return 'limit'
      }
    }
    return 'stopped'
  }

  return { polling: readonly(polling), start, stop }
}
