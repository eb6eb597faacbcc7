import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { failureOf } from '@/api/request-client'
import { newPlan } from '../plan'
import { writeText } from './written-text'

vi.mock('@/api', () => ({ api: { generateWorldText: vi.fn(), getWorldviewDetail: vi.fn() } }))

const lost = () => Promise.reject(failureOf({ message: '网络中断', isUnanswered: true }))
const written = async () => ({ code: 200, data: { description: '再写一次' } })

test.each<[string, () => Promise<any>, string, string, number]>([
  ['whose answer was lost is fetched', lost, '海上有城', '海上有城', 1],
  ['that nobody has written is asked for again', lost, '旧文', '再写一次', 2],
  ['that was refused is asked for again', async () => ({ code: 500 }), '海上有城', '再写一次', 2],
  ['without a price is asked for again', () => Promise.reject(new Error()), '海上有城', '再写一次', 2],
])('a text %s', async (_name, answer, stored, text, times) => {
  const plan = { ...newPlan(), draftWorldId: 7, creationResult: { description: '旧文' } }
  vi.mocked(api.generateWorldText).mockReset().mockImplementationOnce(answer).mockImplementation(written)
  vi.mocked(api.getWorldviewDetail).mockImplementationOnce(lost)
  const write = () => writeText(plan, () => true, vi.fn())
  await write().catch(() => {})
  vi.mocked(api.getWorldviewDetail)
    .mockReset()
    .mockResolvedValue({ code: 200, data: { id: 7, description: stored } })
  expect(await write()).toMatchObject({ data: { description: text } })
  expect(api.generateWorldText).toHaveBeenCalledTimes(times)
})
