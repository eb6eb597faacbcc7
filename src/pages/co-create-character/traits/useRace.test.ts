import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { useRace } from './useRace'

vi.mock('@/api', () => ({ api: { getRaces: vi.fn() } }))

const elf = { code: 'elf', min_age: 100, gender_options: ['male', 'unknown'] }
const human = { race_code: 'human', min_age: '16', gender_options: 'male, female, unknown' }

test.each<[string, () => Promise<any>, number, number]>([
  ['humans among other races', async () => ({ code: 200, data: [elf, human] }), 16, 3],
  ['other races only', async () => [elf], 100, 3],
  ['humans without a minimum age or genders', async () => ({ data: [{ code: 'human', min_age: 0 }] }), 18, 2],
  [
    'a list of genders with a gap',
    async () => [{ code: 'human', gender_options: { 0: 'male', 2: 'unknown' } }],
    18,
    3,
  ],
  ['no reply', () => Promise.reject(new Error('网络异常')), 18, 2],
])(
  'the minimum age and the genders are known when the service sends %s',
  async (_name, answer, age, genders) => {
    vi.mocked(api.getRaces).mockImplementation(answer)
    const { load, minAge, offeredGenders } = useRace()
    await load()
    expect([minAge.value, offeredGenders.value.length]).toEqual([age, genders])
  },
)
