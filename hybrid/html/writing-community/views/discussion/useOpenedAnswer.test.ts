import { expect, it, vi } from 'vitest'
import { writingV2Request } from '../../request'
import { useOpenedAnswer } from './useOpenedAnswer'

vi.mock('../../request', () => ({ writingV2Request: vi.fn() }))

it.each([undefined, { topic: { id: 3 } }, { topic: { id: 3 }, answer: {} }])(
  'if the service sends %j instead of an answer, the user reads that the answer was not found, and can load it again',
  async (reply) => {
    vi.mocked(writingV2Request).mockResolvedValueOnce(reply)
    const { answerDetails, failure, load } = useOpenedAnswer({ post: '3', answer: '502' })
    await load()
    expect(failure.value?.message).toBe('没有找到这个回答')

    vi.mocked(writingV2Request).mockResolvedValueOnce({ topic: { id: 3 }, answer: { answer_id: 502 } })
    await load()
    expect([answerDetails.value?.answer.answer_id, failure.value]).toEqual([502, undefined])
  },
)
