import { expect, it, vi } from 'vitest'
import { networkText, GENERATION_INTERRUPT_TEXT, maybeChargedText } from '@/api/failure-keywords'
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
    'if the text of a chapter stops arriving before it is complete, the user reads that writing was interrupted',
    ({ onComplete }) => onComplete(),
    GENERATION_INTERRUPT_TEXT,
  ],
  [
    'if writing a chapter fails with nothing but an HTTP status, the user reads that writing was interrupted',
    ({ onError }) => onError('HTTP 500'),
    GENERATION_INTERRUPT_TEXT,
  ],
  [
    'if a chapter cannot be written because checking the membership took too long, the user reads this reason',
    ({ onError }) => onError('会员校验超时'),
    '会员校验超时',
  ],
  [
    'if the service refuses to write a chapter, the user reads the reason that it gives',
    ({ onError }) => onError('模型维护中'),
    '模型维护中',
  ],
  [
    'if the service reports an error while it is writing a chapter, the user reads its message',
    ({ onChunk }) => onChunk({ type: 'error', message: '模型超时，请重试' }),
    '模型超时，请重试',
  ],
  [
    'if the service reports an error without a message while it is writing a chapter, the user reads 生成失败',
    ({ onChunk }) => onChunk({ type: 'error' }),
    '生成失败',
  ],
])('%s', async (_, play, text) => expect((await write(play)).failureText).toBe(text))

it('while AI writes a chapter, messages about its progress do not become part of the text', async () => {
  const onText = vi.fn()
  await write(({ onChunk }) => {
    onChunk({ type: 'status', content: '正在构思' })
    onChunk({ type: 'content', content: '天亮了。' })
    onChunk({ type: 'done' })
  }, onText)
  expect(onText.mock.calls).toEqual([['天亮了。', false]])
})
