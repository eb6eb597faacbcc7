import { beforeEach, expect, it, vi } from 'vitest'
import { emptyPoints } from '@/components/character/gugu'
import { usePoints } from './usePoints'

const getCharacterGugu = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ api: { getCharacterGugu } }))
vi.mock('@/shell/login-gates', () => ({ hasLoginToken: () => true }))
beforeEach(() => void getCharacterGugu.mockReset())

it.each([
  [
    { code: 200, data: { total: '12', daily_total_cap: 0, today_chat: 'x' } },
    { total: 12, daily_total_cap: 30, today_chat: 0 },
  ],
  [
    { total: 0, today_total: 3 },
    { total: 0, today_total: 3 },
  ],
  [{ code: 200, data: { today_total: 9 } }, { total: 7 }],
  [{ code: 500, data: { total: 1 } }, { total: 7 }],
])('if the service replies %j to a user with 7 points, the page shows %j', async (reply, expected) => {
  const points = usePoints(1)
  points.merge({ total: 7 })
  getCharacterGugu.mockResolvedValue(reply)
  await points.refresh()
  expect(points.values).toEqual({ ...emptyPoints(), ...expected })
})

it.each([
  [{ awarded: true, delta: 2 }, true, 9, 2],
  [{ awarded: true, delta: 2, total: 40 }, true, 40, 2],
  [{ awarded: false, delta: 2 }, false, 7, 0],
])(
  'adding the award %j to a user with 7 points returns %s, and the user then has %i points',
  (award, isAwarded, total, today_total) => {
    const points = usePoints(1)
    points.merge({ total: '7' as unknown as number })
    expect(points.addAward(award)).toBe(isAwarded)
    expect(points.values).toMatchObject({ total, today_total })
  },
)
