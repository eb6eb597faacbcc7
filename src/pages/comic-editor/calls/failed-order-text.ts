import { maybePaidText } from '@/api/failure-words'

/** What was paid for and not answered has not failed as far as anybody knows. */
export const failedOrderText = (what: string, reason: string) =>
  reason === maybePaidText ? reason : `${what}：${reason}`
