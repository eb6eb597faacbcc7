import { api } from '@/api'
import type { OrderType, UserCoupon } from '@/api/records/coupon'
import type { GoodsType } from '@/api/records/order'
import type { ApiReply } from '@/api/records/reply'
import { numberOrZero, rowsOrEmpty } from '@/api/replies'

/** What there is for an order of so much; 啾币 are paid without any. */
export const getCoupons = async (type: GoodsType, amount: number | string): Promise<ApiReply> =>
  type === 'chirp' ? { data: [] } : api.getAvailableCoupons({ order_type: type, amount })

/** Picks the coupons out of a reply's data: for `readListPage` and `usePagedList`. */
export const couponsIn = (data: unknown) => rowsOrEmpty<UserCoupon>(data, 'coupons')

/** Milliseconds since the epoch; 0 for a coupon that does not end. */
export function couponEnd({ valid_end }: UserCoupon): number {
  const text = String(valid_end ?? '').trim()
  const time = Number(text)
  if (Number.isNaN(time)) return new Date(text.replaceAll('-', '/')).getTime() || 0
  return time < 1e11 ? time * 1000 : time
}

export function isExpired(coupon: UserCoupon, now = Date.now()) {
  const end = couponEnd(coupon)
  return end > 0 && end <= now
}

/** What is left to pay, in yuan. */
export function priceWith({ type, value }: UserCoupon, price: number): number {
  const worth = Number(value ?? NaN)
  const rest = type === 'percent' ? price * worth : price - worth
  return rest < price ? Math.max(Math.round(rest * 100) / 100, 0) : price
}

const isUsable = ({ status }: UserCoupon) => status === 'unused' || status === 'locked'

const appliesTo = (coupon: UserCoupon, price: number, type: OrderType) =>
  isUsable(coupon) &&
  [type, 'all'].includes(coupon.applicable_scope ?? '') &&
  numberOrZero(coupon.min_order_amount) <= price

/** The one that takes the most off this price; of equal ones the first. */
export function largestDiscount(coupons: UserCoupon[], price: number): UserCoupon | undefined {
  let best: UserCoupon | undefined
  for (const coupon of coupons)
    if (priceWith(coupon, price) < (best ? priceWith(best, price) : price)) best = coupon
  return best
}

/** The same among coupons of which not every one may be meant for this order. */
export const bestCoupon = (coupons: UserCoupon[], price: number, type: OrderType) =>
  largestDiscount(
    coupons.filter((coupon) => appliesTo(coupon, price, type)),
    price,
  )

const two = (count: number) => String(count).padStart(2, '0')

/** How long a coupon can still be used: by the minute in its last hour, else by the second. */
export function couponTimeLeft(coupon: UserCoupon, now = Date.now()): string {
  const end = couponEnd(coupon)
  if (!end) return ''
  const left = Math.floor(end / 1000) - Math.floor(now / 1000)
  if (left <= 0) return '已过期'
  if (left < 3600) return `${Math.ceil(left / 60)}分钟后过期`
  const days = Math.floor(left / 86_400)
  const hours = Math.floor((left % 86_400) / 3600)
  const clock = `${hours}小时${two(Math.floor((left % 3600) / 60))}分${two(left % 60)}秒后过期`
  return days ? `${days}天${clock}` : clock
}
