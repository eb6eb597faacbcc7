import { get, post, quiet, record } from '../call-builders'
import type { Id } from '../records/reply'

export const membershipCalls = {
  getVipPackages: get('vip.php', 'packages')(),
  getWordPackages: get('vip.php', 'word_packages')(),
  getCombinedPackages: get('vip.php', 'combined_packages')(),
  getVipBenefits: get('vip.php', 'benefits')(),
  getAgreement: get('vip.php', 'agreement')(),
  buyVip: post('vip.php', 'buy_vip')(record),
  buyWords: post('vip.php', 'buy_words')(record),
  buyCombined: post('vip.php', 'buy_combined')(record),
  redeemCdk: post('vip.php', 'redeem_cdk')(record),
  createPayment: post('payment.php', 'create_payment')(record),
  queryPaymentStatus: get('payment.php', 'query_order')(record),
  getChirpPackages: get('payment.php', 'chirp_packages')(),
  createChirpPayment: post('payment.php', 'chirp_create')(record),
  resumeChirpPayment: post('payment.php', 'chirp_resume')(record),
  queryChirpPaymentStatus: get('payment.php', 'chirp_status')((order: Id) => ({ order })),
  getAvailableCoupons: get('coupon.php', 'get_available_coupons')(record),
  getUserCoupons: get('coupon.php', 'get_user_coupons')(record),
  claimFirstCoupon: post('coupon.php', 'claim_first_coupon', quiet)(() => ({})),
  getSignIn7DayStatus: get('sign_in_7day.php', 'get_status')(),
  doSignIn7Day: post('sign_in_7day.php', 'do_sign_in')(() => ({})),
  getMemberBanners: get('member_banners.php', 'list')(),
}
