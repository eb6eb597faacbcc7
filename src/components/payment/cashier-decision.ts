import type { CashierResult } from '@/platform/cashier'

/** "pending": Alipay itself does not know yet. Nobody is asked to pay again before the service has said more. */
export type CashierDecision = 'paid' | 'pending' | 'cancelled' | 'offline' | 'failed'

const known = /(?:^|\D)(4000|5000|6001|6002|6004|8000|9000|6200[1-7])(?!\d)/

const decisions: Record<string, CashierDecision> = {
  5000: 'pending',
  6004: 'pending',
  8000: 'pending',
  9000: 'pending',
  6001: 'cancelled',
  62001: 'cancelled',
  6002: 'offline',
}

export function decisionOf({ paid, status, message }: CashierResult): CashierDecision {
  if (paid) return 'paid'
  const decision = decisions[known.exec(`${status} ${message}`)?.[1] ?? '']
  if (decision === 'pending') return decision
  return /取消|cancel/i.test(message) ? 'cancelled' : (decision ?? 'failed')
}
