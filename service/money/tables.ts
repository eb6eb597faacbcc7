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
  /** The orders in the welfare centre. The keys are order numbers. */
  orders: {} as Record<string, OrderRow>,
  redeemCodes: {
    VIP2026: { type: 'vip', amount: 7 },
    WORD2026: { type: 'word', amount: 50_000 },
    CHIRP2026: { type: 'chirp', amount: 100 },
  } as Record<string, RedeemCode>,
  /**
   * Sign-ins for the seven-day rewards (`sign_in_7day.php`). The keys are user ids. The other kind of sign-in
   * (`index.php`) is stored in the table `signIns`.
   */
  checkIns: { 1: { streak: 3, last: daysAgo(1) } } as Record<string, CheckIn>,
  memberBanners: seedMemberBanners(),
  bankCards: seedBankCards(),
  withdrawals: seedWithdrawals(),
  purchases: seedPurchases(),
  wordLogs: seedWordLogs(),
  /** The balances of 啾币 (coins for gifts). The keys are user ids. */
  chirpBalances: seedChirpBalances(),
  chirpLedger: seedChirpLedger(),
  /** The only ID card number that the service accepts when users verify their identity or a bank card. */
  idCard: '11010119900307001X',
})
