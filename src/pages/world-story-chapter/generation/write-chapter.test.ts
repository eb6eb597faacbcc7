import { expect, it, vi } from 'vitest'
import { networkText, interruptedText, maybeChargedText } from '@/api/failure-keywords'
import { createApiError } from '@/api/request-client'
import { createPaidRequest } from '@/composables/create-paid-request'
import { startGeneration, type StreamCallbacks } from '@/view-modules/stream-fetcher'
import { writeChapter } from './write-chapter'

vi.mock('@/view-modules/stream-fetcher', () => ({ startGeneration: vi.fn() }))

async function write(play: (stream: Required<StreamCallbacks>) => void, onText = vi.fn()) {
  vi.mocked(startGeneration).mockImplementation(async (_url, _request, callbacks) => {
    play(callbacks as Required<StreamCallbacks>)
    return true
  })
  const paidRequest = createPaidRequest({ kind: 'chapter', subject: 1, isWanted: () => true })
  paidRequest.markSent()
  return writeChapter({}, {}, { paidRequest, onText, onStatus: vi.fn(), onWordCount: vi.fn() })
}

it.each<[string, (stream: Required<StreamCallbacks>) => void, string]>([
  [
    'a lost connection',
    ({ onError }) => onError(createApiError({ message: networkText, isReplyLost: true })),
    maybeChargedText,
  ],
  ['a stream without an end', ({ onComplete }) => onComplete(), interruptedText],
  ['a refusal without words', ({ onError }) => onError('HTTP 500'), interruptedText],
  ['a purchase, whatever else is said', ({ onError }) => onError('会员校验超时'), '会员校验超时'],
  ['a reason of the service', ({ onError }) => onError('模型维护中'), '模型维护中'],
  [
    'an event that names the network',
    ({ onChunk }) => onChunk({ type: 'error', message: '模型超时，请重试' }),
    '模型超时，请重试',
  ],
  ['an event without words', ({ onChunk }) => onChunk({ type: 'error' }), '生成失败'],
])('%s', async (_, play, text) => expect((await write(play)).failure).toBe(text))

it('only its text is written into a chapter', async () => {
  const onText = vi.fn()
  await write(({ onChunk }) => {
    onChunk({ type: 'status', content: '正在构思' })
    onChunk({ type: 'content', content: '天亮了。' })
    onChunk({ type: 'done' })
  }, onText)
  expect(onText.mock.calls).toEqual([['天亮了。', false]])
})
