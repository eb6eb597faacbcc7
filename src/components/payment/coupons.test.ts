import { expect, test } from 'vitest'
import type { UserCoupon } from '@/api/records/coupon'
import { bestApplicableCoupon, couponEnd, couponTimeLeft, isExpired, priceWith } from './coupons'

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
])('with the coupon %o, a package for ¥30 costs ¥%d', (values, rest) => {
  expect(priceWith(coupon(values), 30)).toBe(rest)
})

test.each([
  ['the coupon with the largest discount', [{ value: 5 }, { type: 'percent', value: 0.8 }, { value: 3 }], 1],
  ['the first of two coupons with the same discount', [{ value: 6 }, { type: 'percent', value: 0.8 }], 0],
  [
    'only a coupon that was not used yet',
    [
      { value: 9, status: 'used' },
      { value: 2, status: 'locked' },
    ],
    1,
  ],
  [
    'only a coupon for this kind of purchase',
    [{ value: 9, applicable_scope: 'vip' }, { applicable_scope: 'word' }],
    1,
  ],
  [
    'only a coupon whose minimum price is reached',
    [{ value: 9, min_order_amount: 50 }, { min_order_amount: '30.00' }],
    1,
  ],
  ['no coupon if none lowers the price', [{ value: 0 }, { type: 'percent', value: 1 }], -1],
])('for a purchase, the app chooses %s', (_, values: Partial<UserCoupon>[], best) => {
  const coupons = values.map(coupon)
  expect(bestApplicableCoupon(coupons, 30, 'word')).toBe(coupons[best])
})

const now = new Date(2026, 9, 1, 12).getTime()
test.each([
  ['ends in 90 seconds shows 2分钟后过期', now / 1000 + 90, '2分钟后过期'],
  ['ends in an hour shows 1小时00分00秒后过期', now / 1000 + 3600, '1小时00分00秒后过期'],
  [
    'ends in a little more than a day shows 1天1小时01分01秒后过期',
    String(now + 90_061_000),
    '1天1小时01分01秒后过期',
  ],
  ['ends at 14:05:09 shows 2小时05分09秒后过期 at noon', '2026-10-01 14:05:09', '2小时05分09秒后过期'],
  ['ends at this moment shows 已过期', now / 1000, '已过期'],
  ['has no end time shows no time left', '', ''],
])('a coupon that %s', (_, valid_end, text) => {
  expect(couponTimeLeft(coupon({ valid_end }), now)).toBe(text)
  expect(isExpired(coupon({ valid_end }), now)).toBe(text === '已过期')
})

test('a coupon without a valid end time never expires', () => {
  for (const valid_end of [undefined, null, 0, '0', '', 'soon'])
    expect(couponEnd(coupon({ valid_end }))).toBe(0)
})
