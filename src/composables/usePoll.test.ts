import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { usePoll, type PollOptions } from './usePoll'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Answer = 'running' | 'done' | 'failure'

/** Polls a job that answers in turn, each time after `takes`; notes when it was asked. */
function poll(answers: Answer[], options: Partial<PollOptions<Answer>> = {}, takes = 0) {
  const asked: number[] = []
  const started = Date.now()
  const scope = effectScope()
  const isDone = vi.fn((reply: Answer) => reply === 'done')
  const ask = async () => {
    const answer = answers[asked.length] ?? 'running'
    asked.push(Date.now() - started)
    if (takes) await new Promise((resolve) => setTimeout(resolve, takes))
    if (answer === 'failure') throw new Error('lost')
    return answer
  }
  const job = scope.run(() => usePoll(ask, { isDone, every: 3000, ...options }))!
  const ended = vi.fn()
  void job.start().then(ended)
  return { job, asked, ended, isDone, scope }
}

it.each<[string, Answer[], Partial<PollOptions<Answer>>, number, number[], string | undefined]>([
  ['waits from the end of a check', ['running', 'running', 'done'], {}, 500, [0, 3500, 7000], 'done'],
  ['goes on after a failure', ['failure', 'done'], {}, 0, [0, 3000], 'done'],
  ['begins late when told so', ['done'], { delay: 2500 }, 0, [2500], 'done'],
  ['gives up after a number of checks', [], { countLimit: 2 }, 0, [0, 3000], 'limit'],
  ['gives up after a time', [], { timeLimit: 8000 }, 0, [0, 3000, 6000], 'limit'],
  ['follows a changing pace', ['running', 'done'], { every: () => 5000 }, 0, [0, 5000], 'done'],
])('%s', async (_, answers, options, takes, times, end) => {
  const { job, asked, ended } = poll(answers, options, takes)
  expect(job.polling.value).toBe(true)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(asked).toEqual(times)
  expect(ended).toHaveBeenCalledWith(end)
  expect(job.polling.value).toBe(false)
})

it('looks once more after the phone slept beyond the limit', async () => {
  const { asked, ended } = poll(['running', 'done'], { timeLimit: 10_000 })
  await vi.advanceTimersByTimeAsync(1000)
  vi.setSystemTime(Date.now() + 600_000)
  await vi.advanceTimersByTimeAsync(2000)
  expect(asked).toHaveLength(2)
  expect(ended).toHaveBeenCalledWith('done')
})

it('ends with its component, deaf to what is still on its way', async () => {
  const { job, asked, ended, isDone, scope } = poll(['done'], {}, 500)
  scope.stop()
  await vi.advanceTimersByTimeAsync(20_000)
  // What it was to wait for is answered only now.
  expect(await job.start()).toBe('stopped')
  expect(asked).toHaveLength(1)
  expect(isDone).not.toHaveBeenCalled()
  expect(ended).toHaveBeenCalledWith('stopped')
})

it('asks on time while answers are still out, and hears the first that says it is done', async () => {
  const { asked, ended, isDone } = poll(['running', 'done', 'done'], { overlaps: true }, 7000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(asked).toEqual([0, 3000, 6000, 9000])
  expect(isDone).toHaveBeenCalledTimes(2)
  expect(ended).toHaveBeenCalledWith('done')
})

it('waits while its login has ended', async () => {
  localStorage.token = '"its own"'
  const { asked, ended } = poll(['running', 'running', 'done'])
  await vi.advanceTimersByTimeAsync(1000)
  localStorage.removeItem('token')
  await vi.advanceTimersByTimeAsync(6000)
  expect(asked).toEqual([0])
  localStorage.token = '"a new one"'
  await vi.advanceTimersByTimeAsync(6000)
  expect(asked).toEqual([0, 9000, 12_000])
  expect(ended).toHaveBeenCalledWith('done')
  localStorage.clear()
})

it('runs once at a time', async () => {
  const { job, asked, ended } = poll(['running', 'running', 'done'])
  await vi.advanceTimersByTimeAsync(1000)
  const second = job.start()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(asked).toEqual([0, 1000, 4000])
  expect(ended).toHaveBeenCalledWith('stopped')
  expect(await second).toBe('done')
})
