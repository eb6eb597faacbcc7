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
    'after a lost connection, the user is told that credits may have been charged',
    ({ onError }) => onError(createApiError({ message: networkText, isReplyLost: true })),
    maybeChargedText,
  ],
  ['a stream without a final event counts as interrupted', ({ onComplete }) => onComplete(), interruptedText],
  ['an HTTP status alone is not shown to the user', ({ onError }) => onError('HTTP 500'), interruptedText],
  [
    'a message about the membership is shown unchanged, even if it mentions a timeout',
    ({ onError }) => onError('会员校验超时'),
    '会员校验超时',
  ],
  ['a reason given by the service is shown unchanged', ({ onError }) => onError('模型维护中'), '模型维护中'],
  [
    'the message of an error event is shown unchanged, even if it mentions a timeout',
    ({ onChunk }) => onChunk({ type: 'error', message: '模型超时，请重试' }),
    '模型超时，请重试',
  ],
  [
    'an error event without a message gets a general text',
    ({ onChunk }) => onChunk({ type: 'error' }),
    '生成失败',
  ],
])('%s', async (_, play, text) => expect((await write(play)).failureText).toBe(text))

it('status messages do not become part of the text', async () => {
  const onText = vi.fn()
  await write(({ onChunk }) => {
    onChunk({ type: 'status', content: '正在构思' })
    onChunk({ type: 'content', content: '天亮了。' })
    onChunk({ type: 'done' })
  }, onText)
  expect(onText.mock.calls).toEqual([['天亮了。', false]])
})
