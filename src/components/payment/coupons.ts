import { api } from '@/api'
import type { OrderType, UserCoupon } from '@/api/records/coupon'
import type { GoodsType } from '@/api/records/order'
import type { ApiReply } from '@/api/records/reply'
import { numberOrZero, rowsOrEmpty } from '@/api/replies'

/**
 * Loads the coupons that can be used for a purchase at this price. 啾币 (coins for gifts) are always bought without
 * one.
 */
export const getCoupons = async (type: GoodsType, amount: number | string): Promise<ApiReply> =>
  type === 'chirp' ? { data: [] } : api.getAvailableCoupons({ order_type: type, amount })

/**
 * Reads the coupons from a reply. Pass this function to `readListPage`, or as the option `readRows` to
 * `usePagedList`.
 */
export const couponsIn = (data: unknown) => rowsOrEmpty<UserCoupon>(data, 'coupons')

/** Returns the time when a coupon expires, in milliseconds since 1970, or 0 if it never expires. */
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

/** Returns the price that the user pays with the coupon, in yuan. */
export function priceWith({ type, value }: UserCoupon, price: number): number {
  const couponValue = Number(value ?? NaN)
  // If the coupon has no value, `reducedPrice` is NaN, and the user pays the full price.
  const reducedPrice = type === 'percent' ? price * couponValue : price - couponValue
  return reducedPrice < price ? Math.max(Math.round(reducedPrice * 100) / 100, 0) : price
}

const isUsable = ({ status }: UserCoupon) => status === 'unused' || status === 'locked'

const appliesTo = (coupon: UserCoupon, price: number, type: OrderType) =>
  isUsable(coupon) &&
  [type, 'all'].includes(coupon.applicable_scope ?? '') &&
  numberOrZero(coupon.min_order_amount) <= price

export function couponWithLargestDiscount(coupons: UserCoupon[], price: number): UserCoupon | undefined {
  let best: UserCoupon | undefined
  for (const coupon of coupons)
    if (priceWith(coupon, price) < (best ? priceWith(best, price) : price)) best = coupon
  return best
}

/**
 * Like `couponWithLargestDiscount`, but for a list that may contain coupons that cannot be used for this purchase.
 * These are ignored.
 */
export const bestApplicableCoupon = (coupons: UserCoupon[], price: number, type: OrderType) =>
  couponWithLargestDiscount(
    coupons.filter((coupon) => appliesTo(coupon, price, type)),
    price,
  )

const twoDigits = (count: number) => String(count).padStart(2, '0')

/**
 * Returns the time until a coupon expires as a text for the user, such as 2天3小时04分05秒后过期 or, in the last hour,
 * 12分钟后过期.
 */
export function couponTimeLeft(coupon: UserCoupon, now = Date.now()): string {
  const end = couponEnd(coupon)
  if (!end) return ''
  const secondsLeft = Math.floor(end / 1000) - Math.floor(now / 1000)
  if (secondsLeft <= 0) return '已过期'
  if (secondsLeft < 3600) return `${Math.ceil(secondsLeft / 60)}分钟后过期`
  const days = Math.floor(secondsLeft / 86_400)
  const hours = Math.floor((secondsLeft % 86_400) / 3600)
  const clock = `${hours}小时${twoDigits(Math.floor((secondsLeft % 3600) / 60))}分${twoDigits(secondsLeft % 60)}秒后过期`
  return days ? `${days}天${clock}` : clock
}
