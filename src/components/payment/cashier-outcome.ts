import type { CashierResult } from '@/platform/cashier'

/**
 * What Alipay's result means for an order. With "pending", Alipay does not know yet whether the user was charged, so
 * the app asks the service.
 */
export type CashierOutcome = 'paid' | 'pending' | 'cancelled' | 'offline' | 'failed'

const resultCodePattern = /(?:^|\D)(4000|5000|6001|6002|6004|8000|9000|6200[1-7])(?!\d)/

const outcomesByCode: Record<string, CashierOutcome> = {
  5000: 'pending',
  6004: 'pending',
  8000: 'pending',
  9000: 'pending',
  6001: 'cancelled',
  62001: 'cancelled',
  6002: 'offline',
}

/** Alipay may put its result code into the message instead of `status`. */
export function cashierOutcomeOf({ paid, status, message }: CashierResult): CashierOutcome {
  if (paid) return 'paid'
  const outcome = outcomesByCode[resultCodePattern.exec(`${status} ${message}`)?.[1] ?? '']
  if (outcome === 'pending') return outcome
  return /取消|cancel/i.test(message) ? 'cancelled' : (outcome ?? 'failed')
}
