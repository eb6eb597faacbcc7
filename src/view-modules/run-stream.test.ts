import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { runStream } from './run-stream'
import type { StreamCallbacks } from './stream-fetcher'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A run whose stream is in our hands. `price`: how long its author thinks about the price. */
function begin(price = Promise.resolve()) {
  let stream!: Required<StreamCallbacks>
  let text = ''
  const outcome = vi.fn()
  const start = (callbacks: StreamCallbacks) => {
    stream = callbacks as Required<StreamCallbacks>
    return price
  }
  void runStream(start, (piece) => (text += piece)).then(outcome)
  return { stream, outcome, text: () => text }
}

const incomplete = { failure: '未收到完整的生成结果，请重试' }

it.each<[string, (stream: Required<StreamCallbacks>) => void, object]>([
  [
    'the final event',
    ({ onChunk }) => onChunk({ done: true, word_count: 2 }),
    { done: { done: true, word_count: 2 } },
  ],
  ['the end of the stream', ({ onComplete }) => onComplete(), incomplete],
  ['an error event', ({ onChunk }) => onChunk({ error: '字数不足' }), { failure: '字数不足' }],
  ['a code', ({ onChunk }) => onChunk({ code: '402', message: '会员已过期' }), { failure: '会员已过期' }],
  ['a refused price', ({ onError }) => onError(new Error('已取消生成')), { failure: '已取消生成' }],
  ['an error without words', ({ onError }) => onError({}), incomplete],
])('%s ends a run, once, with all of its text', async (_, end, outcome) => {
  const run = begin()
  run.stream.onChunk({ content: '一' })
  run.stream.onChunk({ content: '二' })
  end(run.stream)
  run.stream.onChunk({ content: '三' })
  run.stream.onChunk({ done: true })
  run.stream.onError('晚了')
  await vi.runAllTimersAsync()
  expect(run.outcome.mock.calls).toEqual([[outcome]])
  expect(run.text()).toBe('一二')
})

it('fails after 300 s of silence, which begin once the price is agreed', async () => {
  let agree!: () => void
  const run = begin(new Promise((resolve) => (agree = resolve)))
  await vi.advanceTimersByTimeAsync(900_000)
  agree()
  await vi.advanceTimersByTimeAsync(299_000)
  run.stream.onChunk({ type: 'thinking' })
  await vi.advanceTimersByTimeAsync(299_000)
  expect(run.outcome).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(run.outcome).toHaveBeenCalledWith(incomplete)
})
