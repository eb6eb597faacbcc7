import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { useRace } from './useRace'

vi.mock('@/api', () => ({ api: { getRaces: vi.fn() } }))

const elf = { code: 'elf', min_age: 100, gender_options: ['male', 'unknown'] }
const human = { race_code: 'human', min_age: '16', gender_options: 'male, female, unknown' }

test.each<[string, () => Promise<any>, number, number]>([
  ['humans among others', async () => ({ code: 200, data: [elf, human] }), 16, 3],
  ['nobody but others', async () => [elf], 100, 3],
  ['humans without a word more', async () => ({ data: [{ code: 'human', min_age: 0 }] }), 18, 2],
  ['genders with a gap', async () => [{ code: 'human', gender_options: { 0: 'male', 2: 'unknown' } }], 18, 3],
  ['nothing', () => Promise.reject(new Error('网络异常')), 18, 2],
])('a service that tells of %s', async (_name, answer, age, genders) => {
  vi.mocked(api.getRaces).mockImplementation(answer)
  const { load, youngest, offeredGenders } = useRace()
  await load()
  expect([youngest.value, offeredGenders.value.length]).toEqual([age, genders])
})
