import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import { useHumanRace } from './useHumanRace'

vi.mock('@/api', () => ({ api: { getRaces: vi.fn() } }))

const elf = { code: 'elf', min_age: 100, gender_options: ['male', 'unknown'] }
const human = { race_code: 'human', min_age: '16', gender_options: 'male, female, unknown' }

test.each<[string, () => Promise<any>, number, number]>([
  [
    'are those of humans, even if the service also sends other races, such as elves',
    async () => ({ code: 200, data: [elf, human] }),
    16,
    3,
  ],
  ['are those of elves if the service sends only elves', async () => [elf], 100, 3],
  [
    'have default values if the service sends none for humans',
    async () => ({ data: [{ code: 'human', min_age: 0 }] }),
    18,
    2,
  ],
  [
    'are known even if the service sends the genders as an object with numbered keys',
    async () => [{ code: 'human', gender_options: { 0: 'male', 2: 'unknown' } }],
    18,
    3,
  ],
  ['have default values if the service does not reply', () => Promise.reject(new Error('网络异常')), 18, 2],
])(
  'the minimum age and the genders that the user can choose for a new character %s',
  async (_name, answer, age, genders) => {
    vi.mocked(api.getRaces).mockImplementation(answer)
    const { load, minAge, offeredGenders } = useHumanRace()
    await load()
    expect([minAge.value, offeredGenders.value.length]).toEqual([age, genders])
  },
)
