import { expect, it } from 'vitest'
import type { StreamEvent } from '@/api/streams/stream-events'
import { runStoryStream } from './run-story-stream'

/** Runs a story stream that sends these events and then ends. */
async function run(...events: StreamEvent[]) {
  let text = ''
  const outcome = await runStoryStream(
    ({ onChunk, onComplete }) => {
      events.forEach((event) => onChunk!(event))
      onComplete!()
    },
    (piece) => (text += piece),
  )
  return { text, ...outcome }
}

const piece = { chunk: '一' }
const last = { status: 'completed', word_count: 2 }

it.each([
  ['with its last event', [piece, last], { text: '一', done: { word_count: 2, ai_evaluation: '' } }],
  [
    'with a last event that also contains text',
    [piece, { chunk: '二', ai_evaluation: '好', ...last }],
    { text: '一二', done: { word_count: 2, ai_evaluation: '好' } },
  ],
  [
    'successfully even without a last event',
    [piece, { ai_evaluation: '好' }],
    { text: '一', done: { ai_evaluation: '好' } },
  ],
  [
    'only with its last event, even if an earlier one has `done`',
    [{ ...piece, done: true }, { chunk: '二' }, last],
    { text: '一二', done: {} },
  ],
  [
    'with an error if there was no text',
    [{ ai_evaluation: '好' }],
    { text: '', failure: '未收到完整的生成结果，请重试' },
  ],
  ['with an error if the service reports one', [piece, { error: '忙' }, last], { text: '一', failure: '忙' }],
])('a story stream ends %s', async (_, events, outcome) =>
  expect(await run(...events)).toMatchObject(outcome),
)
