import type { Endpoint } from '../core/call.ts'
import { chirpWallet } from './answers/chirp_wallet.ts'
import { coupon } from './answers/coupon.ts'
import { memberBanners } from './answers/member_banners.ts'
import { payment } from './answers/payment.ts'
import { signIn7Day } from './answers/sign_in_7day.ts'
import { vip } from './answers/vip.ts'
import { wallet } from './answers/wallet.ts'
import { withdrawVerification } from './answers/withdraw_verification.ts'

export const moneyEndpoints: Record<string, Endpoint> = {
  'chirp_wallet.php': chirpWallet,
  'coupon.php': coupon,
  'member_banners.php': memberBanners,
  'payment.php': payment,
  'sign_in_7day.php': signIn7Day,
  'vip.php': vip,
  'wallet.php': wallet,
  'withdraw_verification.php': withdrawVerification,
}
