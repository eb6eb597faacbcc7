import { beforeEach, expect, it, vi } from 'vitest'
import { emptyPoints } from '@/components/character/gugu'
import { usePoints } from './usePoints'

const getCharacterGugu = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ api: { getCharacterGugu } }))
vi.mock('@/shell/login-gates', () => ({ hasLoginToken: () => true }))
beforeEach(() => void getCharacterGugu.mockReset())

it.each([
  [
    'a daily limit of 0 is replaced by the usual limit of 30, and an unreadable number by 0',
    { code: 200, data: { total: '12', daily_total_cap: 0, today_chat: 'x' } },
    { total: 12, daily_total_cap: 30, today_chat: 0 },
  ],
  ['the new total is shown even if it is 0', { total: 0, today_total: 3 }, { total: 0, today_total: 3 }],
  [
    'the old points stay if the reply contains no total',
    { code: 200, data: { today_total: 9 } },
    { total: 7 },
  ],
  ['the old points stay if the service reports an error', { code: 500, data: { total: 1 } }, { total: 7 }],
])(
  'when the points that the user has collected with a character are loaded again, %s',
  async (_, reply, expected) => {
    const points = usePoints(1)
    points.merge({ total: 7 })
    getCharacterGugu.mockResolvedValue(reply)
    await points.refreshGuguPoints()
    expect(points.values).toEqual({ ...emptyPoints(), ...expected })
  },
)

it.each([
  ['2 awarded points are added', { awarded: true, delta: 2 }, true, 9, 2],
  [
    'the new total is the one that the service sends, even if it is not the sum',
    { awarded: true, delta: 2, total: 40 },
    true,
    40,
    2,
  ],
  [
    'nothing is added if the service says that no points were awarded',
    { awarded: false, delta: 2 },
    false,
    7,
    0,
  ],
])(
  'when the service reports an award for a user with 7 points, %s',
  (_, award, isAwarded, total, today_total) => {
    const points = usePoints(1)
    points.merge({ total: '7' as unknown as number })
    expect(points.addAward(award)).toBe(isAwarded)
    expect(points.values).toMatchObject({ total, today_total })
  },
)
