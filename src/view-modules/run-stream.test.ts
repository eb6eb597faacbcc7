import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { maybeChargedText, networkText } from '@/api/failure-keywords'
import { createPaidRequest } from '@/composables/create-paid-request'
import { runStream } from './run-stream'
import type { StreamCallbacks } from './stream-fetcher'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Starts a text stream whose events are sent by the test. `price` resolves when the user has agreed to the price. */
function begin(price = Promise.resolve(), options?: Parameters<typeof runStream>[2]) {
  let stream!: Required<StreamCallbacks>
  let text = ''
  const outcome = vi.fn()
  const start = (callbacks: StreamCallbacks) => {
    stream = callbacks as Required<StreamCallbacks>
    return price
  }
  const onText = (piece: string, isWhole: boolean) => (text = isWhole ? piece : text + piece)
  void runStream(start, onText, options).then(outcome)
  return { stream, outcome, text: () => text }
}

const incomplete = { failure: '未收到完整的生成结果，请重试' }

it.each<[string, (stream: Required<StreamCallbacks>) => void, object]>([
  [
    'the service sends the length of the finished text',
    ({ onChunk }) => onChunk({ done: true, word_count: 2 }),
    { finalEvent: { done: true, word_count: 2 } },
  ],
  [
    'the service says that the text is finished',
    ({ onChunk }) => onChunk({ type: 'done' }),
    { finalEvent: { type: 'done' } },
  ],
  ['the service is too busy', ({ onChunk }) => onChunk({ type: 'error', message: '忙' }), { failure: '忙' }],
  ['the connection closes too early', ({ onComplete }) => onComplete(), incomplete],
  ['the user has too few credits', ({ onChunk }) => onChunk({ error: '字数不足' }), { failure: '字数不足' }],
  [
    'the membership has expired',
    ({ onChunk }) => onChunk({ code: '402', message: '会员已过期' }),
    { failure: '会员已过期' },
  ],
  [
    'the user declines the price',
    ({ onError }) => onError(new Error('已取消生成')),
    { failure: '已取消生成' },
  ],
  [
    'the service fails without a message (HTTP status 500)',
    ({ onError }) => onError(new Error('HTTP 500: Server Error')),
    { failure: networkText },
  ],
  [
    'the user needs a membership (HTTP status 403)',
    ({ onError }) => onError('HTTP 403'),
    { failure: 'HTTP 403' },
  ],
  ['an unknown error occurs', ({ onError }) => onError({}), incomplete],
])('AI writing ends if %s, and text that arrives later is not shown', async (_, end, outcome) => {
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

it('AI writing fails after 300 seconds without an event, counted from the moment the user agrees to the price', async () => {
  let agree!: () => void
  const run = begin(new Promise((resolve) => (agree = resolve)))
  await vi.advanceTimersByTimeAsync(900_000)
  agree()
  await vi.advanceTimersByTimeAsync(299_000)
  run.stream.onChunk({ type: 'thinking' })
  await vi.advanceTimersByTimeAsync(299_000)
  expect(run.outcome).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(run.outcome).toHaveBeenCalledWith({ ...incomplete, isReplyLost: true })
})

it('if AI sends the whole text again, it replaces all text received before, even if that is not shown yet', async () => {
  const { stream, text } = begin()
  const whole = (content: string) => stream.onChunk({ type: 'content_snapshot', content })
  const piece = (content: string) => stream.onChunk({ type: 'content', content })
  piece('草')
  await vi.runOnlyPendingTimersAsync()
  piece('稿')
  whole('定')
  piece('稿')
  whole('定稿')
  piece('。')
  stream.onComplete()
  expect(text()).toBe('定稿。')
})

it('a page can wait longer than 300 seconds for the next event of AI writing, and gets every event', async () => {
  const onEvent = vi.fn()
  const { stream, outcome } = begin(Promise.resolve(), { maxSilenceMs: 600_000, onEvent })
  await vi.advanceTimersByTimeAsync(599_000)
  stream.onChunk({ type: 'status', message: '入场' })
  await vi.advanceTimersByTimeAsync(599_000)
  expect(outcome).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(outcome).toHaveBeenCalledWith({ ...incomplete, isReplyLost: true })
  expect(onEvent.mock.calls).toEqual([[{ type: 'status', message: '入场' }]])
})

it('a paid request for a text stays pending while the service may still finish the text', async () => {
  const newPaidRequest = () => {
    const made = createPaidRequest({ kind: 'text', subject: 1, isWanted: () => true })
    made.markSent()
    return made
  }
  const lost = newPaidRequest()
  const { stream, outcome } = begin(Promise.resolve(), { paidRequest: lost })
  stream.onChunk({ content: '一' })
  stream.onError(Object.assign(new Error('网络中断'), { isReplyLost: true }))
  await vi.runAllTimersAsync()
  expect(outcome).toHaveBeenCalledWith({ failure: maybeChargedText, isReplyLost: true })
  expect(lost.isPending()).toBe(true)

  const end = (reason: unknown) => {
    const ended = newPaidRequest()
    begin(Promise.resolve(), { paidRequest: ended }).stream.onError(reason)
    return ended.isPending()
  }
  const failure = (message: string) => Object.assign(new Error(message), { response: { status: 500 } })
  expect([failure('服务器繁忙'), failure('字包不足'), '内容违规'].map(end)).toEqual([true, false, false])

  const unfinished = newPaidRequest()
  begin(Promise.resolve(), { paidRequest: unfinished }).stream.onComplete()
  expect(unfinished.isPending()).toBe(true)

  const refused = newPaidRequest()
  begin(Promise.resolve(), { paidRequest: refused }).stream.onChunk({ error: '模型繁忙' })
  expect(refused.isPending()).toBe(false)
  // The final event may arrive after the stream has failed.
  stream.onChunk({ done: true })
  expect(lost.isPending()).toBe(false)
})
