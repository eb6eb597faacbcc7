import { daysAgo } from '../core/times.ts'
import type { CheckIn, OrderRow, RedeemCode } from './rows.ts'
import { seedCoupons } from './seed/coupons.ts'
import { seedMemberBanners } from './seed/member-banners.ts'
import {
  seedBankCards,
  seedChirpBalances,
  seedChirpLedger,
  seedPurchases,
  seedWithdrawals,
  seedWordLogs,
} from './seed/money.ts'
import { seedPackages } from './seed/packages.ts'

export const moneyTables = () => ({
  coupons: seedCoupons(),
  packages: seedPackages(),
  /** The orders of memberships, credits and 啾币 (coins for gifts). The keys are order numbers. */
  orders: {} as Record<string, OrderRow>,
  redeemCodes: {
    VIP2026: { type: 'vip', amount: 7 },
    WORD2026: { type: 'word', amount: 50_000 },
    CHIRP2026: { type: 'chirp', amount: 100 },
  } as Record<string, RedeemCode>,
  /**
   * The daily check-ins on the page where users buy packages (`sign_in_7day.php`). The keys are user ids. The table
   * `signIns` is for the daily sign-in on another page (`index.php`).
   */
  checkIns: { 1: { streak: 3, last: daysAgo(1) } } as Record<string, CheckIn>,
  memberBanners: seedMemberBanners(),
  bankCards: seedBankCards(),
  withdrawals: seedWithdrawals(),
  purchases: seedPurchases(),
  wordLogs: seedWordLogs(),
  /** The balances of 啾币. The keys are user ids. */
  chirpBalances: seedChirpBalances(),
  chirpLedger: seedChirpLedger(),
  /** The only ID card number that the service accepts when users verify their identity or a bank card. */
  idCard: '11010119900307001X',
})
