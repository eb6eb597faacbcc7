import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { usePoll, type PollOptions } from './usePoll'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Answer = 'running' | 'done' | 'failure'

/** Polls a job that gives these answers one by one, each after `takes` ms. `requestTimes` has the times of the requests. */
function poll(answers: Answer[], options: Partial<PollOptions<Answer>> = {}, takes = 0) {
  const requestTimes: number[] = []
  const started = Date.now()
  const scope = effectScope()
  const handleReply = vi.fn((reply: Answer) => reply === 'done')
  const ask = async () => {
    const answer = answers[requestTimes.length] ?? 'running'
    requestTimes.push(Date.now() - started)
    if (takes) await new Promise((resolve) => setTimeout(resolve, takes))
    if (answer === 'failure') throw new Error('lost')
    return answer
  }
  const job = scope.run(() => usePoll(ask, { handleReply, intervalMs: 3000, ...options }))!
  const ended = vi.fn()
  void job.start().then(ended)
  return { job, requestTimes, ended, handleReply, scope }
}

it.each<[string, Answer[], Partial<PollOptions<Answer>>, number, number[], string | undefined]>([
  ['pauses after each reply', ['running', 'running', 'done'], {}, 500, [0, 3500, 7000], 'done'],
  ['continues after a failed request', ['failure', 'done'], {}, 0, [0, 3000], 'done'],
  ['sends its first request only after the given delay', ['done'], { delayMs: 2500 }, 0, [2500], 'done'],
  ['gives up after the allowed number of requests', [], { maxRequests: 2 }, 0, [0, 3000], 'limit'],
  ['gives up at the time limit', [], { timeLimitMs: 8000 }, 0, [0, 3000, 6000], 'limit'],
  [
    'reads the interval again before each pause',
    ['running', 'done'],
    { intervalMs: () => 5000 },
    0,
    [0, 5000],
    'done',
  ],
])('polling the service until a job is done %s', async (_, answers, options, takes, times, end) => {
  const { job, requestTimes, ended } = poll(answers, options, takes)
  expect(job.polling.value).toBe(true)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(requestTimes).toEqual(times)
  expect(ended).toHaveBeenCalledWith(end)
  expect(job.polling.value).toBe(false)
})

it('the polling sends one more request if the phone slept past the time limit', async () => {
  const { requestTimes, ended } = poll(['running', 'done'], { timeLimitMs: 10_000 })
  await vi.advanceTimersByTimeAsync(1000)
  vi.setSystemTime(Date.now() + 600_000)
  await vi.advanceTimersByTimeAsync(2000)
  expect(requestTimes).toHaveLength(2)
  expect(ended).toHaveBeenCalledWith('done')
})

it('the polling ends when its component is unmounted, and ignores the reply to the running request', async () => {
  const { job, requestTimes, ended, handleReply, scope } = poll(['done'], {}, 500)
  scope.stop()
  await vi.advanceTimersByTimeAsync(20_000)
  // `start` may still be called after the component was unmounted, for example by code that was waiting for a reply.
  expect(await job.start()).toBe('stopped')
  expect(requestTimes).toHaveLength(1)
  expect(handleReply).not.toHaveBeenCalled()
  expect(ended).toHaveBeenCalledWith('stopped')
})

it('with `canOverlap`, the polling does not wait for slow replies, and ends with the first one that says "done"', async () => {
  const { requestTimes, ended, handleReply } = poll(['running', 'done', 'done'], { canOverlap: true }, 7000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(requestTimes).toEqual([0, 3000, 6000, 9000])
  expect(handleReply).toHaveBeenCalledTimes(2)
  expect(ended).toHaveBeenCalledWith('done')
})

it('the polling pauses while the user is signed out', async () => {
  localStorage.token = '"its own"'
  const { requestTimes, ended } = poll(['running', 'running', 'done'])
  await vi.advanceTimersByTimeAsync(1000)
  localStorage.removeItem('token')
  await vi.advanceTimersByTimeAsync(6000)
  expect(requestTimes).toEqual([0])
  localStorage.token = '"a new one"'
  await vi.advanceTimersByTimeAsync(6000)
  expect(requestTimes).toEqual([0, 9000, 12_000])
  expect(ended).toHaveBeenCalledWith('done')
  localStorage.clear()
})

it('starting the polling again stops the earlier run', async () => {
  const { job, requestTimes, ended } = poll(['running', 'running', 'done'])
  await vi.advanceTimersByTimeAsync(1000)
  const second = job.start()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(requestTimes).toEqual([0, 1000, 4000])
  expect(ended).toHaveBeenCalledWith('stopped')
  expect(await second).toBe('done')
})
