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
    'if the connection is lost while AI writes a chapter, the user is told that credits may have been charged',
    ({ onError }) => onError(createApiError({ message: networkText, isReplyLost: true })),
    maybeChargedText,
  ],
  [
    'a chapter whose stream ends without a final event counts as interrupted',
    ({ onComplete }) => onComplete(),
    interruptedText,
  ],
  [
    'if the service sends only an HTTP status as the error, the user reads that writing was interrupted',
    ({ onError }) => onError('HTTP 500'),
    interruptedText,
  ],
  [
    'an error message about the membership is shown unchanged, even if it mentions a timeout',
    ({ onError }) => onError('会员校验超时'),
    '会员校验超时',
  ],
  [
    'the reason that the service gives for a failure is shown unchanged',
    ({ onError }) => onError('模型维护中'),
    '模型维护中',
  ],
  [
    'an error message that arrives within the stream is shown unchanged, even if it mentions a timeout',
    ({ onChunk }) => onChunk({ type: 'error', message: '模型超时，请重试' }),
    '模型超时，请重试',
  ],
  [
    'for an error without a message within the stream, the user reads 生成失败',
    ({ onChunk }) => onChunk({ type: 'error' }),
    '生成失败',
  ],
])('%s', async (_, play, text) => expect((await write(play)).failureText).toBe(text))

it('status messages within the stream do not become part of the chapter', async () => {
  const onText = vi.fn()
  await write(({ onChunk }) => {
    onChunk({ type: 'status', content: '正在构思' })
    onChunk({ type: 'content', content: '天亮了。' })
    onChunk({ type: 'done' })
  }, onText)
  expect(onText.mock.calls).toEqual([['天亮了。', false]])
})
