import { get, post, noLoadingIndicator, anyFields, fieldsOf } from '../call-builders'
import type { OrderType, UserCoupon } from '../records/coupon'
import type { SignIn7DayStatus } from '../records/daily-tasks'
import type { EventBanner, PaymentOrder, WelfarePackage } from '../records/order'
import type { Id, ListPage, PageSizeQuery } from '../records/reply'

interface NewOrder {
  package_id: Id
  type: OrderType
  pay_method: 'app'
  /** The id of the coupon, or 0 if the user pays without one. */
  coupon_id: Id
}

/**
 * An order of 啾币 (coins for gifts). It repeats the price and the number of coins that the user was shown, so that the
 * service can refuse it if they have changed.
 */
interface NewChirpOrder extends Pick<WelfarePackage, 'price_cents' | 'coins'> {
  package_id: Id
  pay_method: 'app'
  mobile: true
}

interface ResumedOrder {
  order_no: string
  pay_method: 'app' | 'h5'
  mobile: true
}

interface CouponQuery {
  order_type: OrderType
  /**
   * The price of the order in yuan. The reply leaves out coupons that are only valid for more expensive orders. 0
   * means that the price is not known: then the reply contains these coupons, too.
   */
  amount: number | string
}

type CouponPage = ListPage<UserCoupon> & { coupons?: UserCoupon[] }

export const membershipCalls = {
  getVipPackages: get<WelfarePackage[]>('vip.php', 'packages')(),
  getWordPackages: get<WelfarePackage[]>('vip.php', 'word_packages')(),
  getCombinedPackages: get<WelfarePackage[]>('vip.php', 'combined_packages')(),
  getVipBenefits: get('vip.php', 'benefits')(),
  getAgreement: get<{ content?: string }>('vip.php', 'agreement')(),
  buyVip: post('vip.php', 'buy_vip')(anyFields),
  buyWords: post('vip.php', 'buy_words')(anyFields),
  buyCombined: post('vip.php', 'buy_combined')(anyFields),
  redeemCdk: post<{ type?: string }>('vip.php', 'redeem_cdk')(fieldsOf<{ cdk: string }>()),
  createPayment: post<PaymentOrder>('payment.php', 'create_payment')(fieldsOf<NewOrder>()),
  queryPaymentStatus: get<PaymentOrder>('payment.php', 'query_order')(fieldsOf<{ order_no: string }>()),
  getChirpPackages: get<Partial<WelfarePackage>[]>('payment.php', 'chirp_packages')(),
  createChirpPayment: post<PaymentOrder>('payment.php', 'chirp_create')(fieldsOf<NewChirpOrder>()),
  resumeChirpPayment: post<PaymentOrder>('payment.php', 'chirp_resume')(fieldsOf<ResumedOrder>()),
  queryChirpPaymentStatus: get<PaymentOrder>('payment.php', 'chirp_status')((order: Id) => ({ order })),
  getAvailableCoupons: get<CouponPage>('coupon.php', 'get_available_coupons')(fieldsOf<CouponQuery>()),
  getUserCoupons: get<CouponPage>(
    'coupon.php',
    'get_user_coupons',
  )(fieldsOf<PageSizeQuery & { status: string }>()),
  claimFirstCoupon: post<{ coupon?: UserCoupon }>(
    'coupon.php',
    'claim_first_coupon',
    noLoadingIndicator,
  )(() => ({})),
  getSignIn7DayStatus: get<Partial<SignIn7DayStatus>>('sign_in_7day.php', 'get_status')(),
  doSignIn7Day: post<Partial<SignIn7DayStatus>>('sign_in_7day.php', 'do_sign_in')(() => ({})),
  getMemberBanners: get<{ events?: EventBanner[]; banners?: EventBanner[] }>('member_banners.php', 'list')(),
}
