import { expect, test } from 'vitest'
import type { UserCoupon } from '@/api/records/coupon'
import { bestCoupon, couponEnd, couponTimeLeft, isExpired, priceWith } from './coupons'

const coupon = (values: Partial<UserCoupon>): UserCoupon => ({
  id: 1,
  status: 'unused',
  applicable_scope: 'all',
  type: 'amount',
  value: 5,
  ...values,
})

test.each([
  [{ type: 'percent', value: 0.8 }, 24],
  [{ type: 'percent', value: '0.85' }, 25.5],
  [{ value: 50 }, 0],
  [{ value: '4.5' }, 25.5],
  [{ type: 'percent', value: undefined }, 30],
  [{ value: -5 }, 30],
])('%o leaves ¥%d of ¥30', (values, rest) => {
  expect(priceWith(coupon(values), 30)).toBe(rest)
})

test.each([
  ['the largest discount', [{ value: 5 }, { type: 'percent', value: 0.8 }, { value: 3 }], 1],
  ['the first of equal ones', [{ value: 6 }, { type: 'percent', value: 0.8 }], 0],
  [
    'only what is still usable',
    [
      { value: 9, status: 'used' },
      { value: 2, status: 'locked' },
    ],
    1,
  ],
  ['only for this kind of order', [{ value: 9, applicable_scope: 'vip' }, { applicable_scope: 'word' }], 1],
  ['only from its price on', [{ value: 9, min_order_amount: 50 }, { min_order_amount: '30.00' }], 1],
  ['none that takes nothing off', [{ value: 0 }, { type: 'percent', value: 1 }], -1],
])('the best coupon: %s', (_, values: Partial<UserCoupon>[], best) => {
  const coupons = values.map(coupon)
  expect(bestCoupon(coupons, 30, 'word')).toBe(coupons[best])
})

const now = new Date(2026, 9, 1, 12).getTime()
test.each([
  [now / 1000 + 90, '2分钟后过期'],
  [now / 1000 + 3600, '1小时00分00秒后过期'],
  [String(now + 90_061_000), '1天1小时01分01秒后过期'],
  ['2026-10-01 14:05:09', '2小时05分09秒后过期'],
  [now / 1000, '已过期'],
  ['', ''],
])('a coupon that ends at %s reads "%s"', (valid_end, text) => {
  expect(couponTimeLeft(coupon({ valid_end }), now)).toBe(text)
  expect(isExpired(coupon({ valid_end }), now)).toBe(text === '已过期')
})

test('a coupon without an end never ends', () => {
  for (const valid_end of [undefined, null, 0, '0', '', 'soon'])
    expect(couponEnd(coupon({ valid_end }))).toBe(0)
})
