import { tableOf } from '../../core/rows.ts'
import type { CouponRow } from '../rows.ts'

const inDays = (days: number) => Math.floor(Date.now() / 1000 + days * 86_400)

const scopes = { all: '全部套餐可用', combined: '联合套餐可用', word: '增购字包可用', vip: '订阅会员可用' }

type Values = Pick<CouponRow, 'title' | 'value' | 'valid_end'> & Partial<CouponRow>

/** Creates a coupon, and the texts that describe its discount and the goods for which it can be used. */
export function newCoupon(user_id: number, values: Values): Omit<CouponRow, 'id'> {
  const { value, type = value < 1 ? 'percent' : 'amount', applicable_scope = 'all' } = values
  const { min_order_amount = 0 } = values
  const off = type === 'percent' ? `${value * 10}折` : `减${value}元`
  return {
    user_id,
    type,
    status: 'unused',
    applicable_scope,
    min_order_amount,
    discount_text: min_order_amount ? `满${min_order_amount}元${off}` : off,
    scope_text: scopes[applicable_scope],
    ...values,
  }
}

export const newUserCoupon = (user_id: number) =>
  newCoupon(user_id, { title: '新用户8折券', value: 0.8, valid_end: inDays(7) })

const firstUserCoupons = (): Values[] => [
  { title: '中秋写作季', value: 0.8, valid_end: inDays(2.3) },
  { title: '会员续订礼', value: 5, valid_end: inDays(9), applicable_scope: 'vip' },
  {
    title: '长篇作者补给',
    value: 40,
    valid_end: inDays(21),
    applicable_scope: 'word',
    min_order_amount: 128,
  },
  {
    title: '年度套餐专享',
    value: 60,
    valid_end: inDays(45),
    applicable_scope: 'combined',
    min_order_amount: 198,
  },
  { title: '新用户8折券', value: 0.8, valid_end: inDays(-380), status: 'used' },
  { title: '三十天日更奖励', value: 10, valid_end: inDays(-61), status: 'used' },
  { title: '渡口征文参与奖', value: 3, valid_end: inDays(-12) },
  { title: '端午限时券', value: 0.9, valid_end: inDays(-96), applicable_scope: 'combined' },
]

export const seedCoupons = () =>
  tableOf(firstUserCoupons().map((values, index) => ({ ...newCoupon(1, values), id: index + 1 })))
