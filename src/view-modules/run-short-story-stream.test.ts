import { expect, it, vi } from 'vitest'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'
import { runStoryStream } from './run-short-story-stream'

/** Runs a story stream that sends these events and then ends. */
async function run(...events: StreamEvent[]) {
  let text = ''
  const markReplied = vi.fn()
  const outcome = await runStoryStream(
    ({ onChunk, onComplete }) => {
      events.forEach((event) => onChunk!(event))
      onComplete!()
    },
    (piece) => (text += piece),
    { paidRequest: { markReplied } as unknown as PaidRequest },
  )
  return { text, isPending: !markReplied.mock.calls.length, ...outcome }
}

const piece = { chunk: '一' }
const last = { status: 'completed', word_count: 2 }

it.each([
  [
    'is finished when the service says so',
    [piece, last],
    { text: '一', finalEvent: { word_count: 2, ai_evaluation: '' }, isPending: false },
  ],
  [
    'is complete even if its last words arrive together with the message that it is finished',
    [piece, { chunk: '二', ai_evaluation: '好', ...last }],
    { text: '一二', finalEvent: { word_count: 2, ai_evaluation: '好' } },
  ],
  [
    'is finished when the connection closes, even if the service has not said so, but its paid request stays pending',
    [piece, { ai_evaluation: '好' }],
    { text: '一', finalEvent: { ai_evaluation: '好' }, isPending: true },
  ],
  [
    'is not finished yet when the service marks one piece of its text as done',
    [{ ...piece, done: true }, { chunk: '二' }, last],
    { text: '一二', finalEvent: {} },
  ],
  [
    'fails if the connection closes before any text has arrived',
    [{ ai_evaluation: '好' }],
    { text: '', failure: '未收到完整的生成结果，请重试' },
  ],
  ['fails if the service reports an error', [piece, { error: '忙' }, last], { text: '一', failure: '忙' }],
])('a story that AI is writing %s', async (_, events, outcome) =>
  expect(await run(...events)).toMatchObject(outcome),
)
