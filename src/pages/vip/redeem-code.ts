import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, numberOrZero, recordOrEmpty } from '@/api/replies'
import { toEpochSeconds } from '@/shell/formatters'

/**
 * Loads everything that a code can add to: the end of the membership, the credits, and the 啾币 (coins for gifts).
 * Returns undefined if a part of it cannot be loaded.
 */
async function loadHoldings(): Promise<number[] | undefined> {
  const replies = await Promise.all([api.getUserInfo(), api.getChirpBalance()]).catch(() => [])
  if (!replies.length || !replies.every(isSuccess)) return undefined
  const [{ vip_expire_time = '', word_count }, { available }] = replies.map(({ data }) => recordOrEmpty(data))
  return [toEpochSeconds(vip_expire_time), word_count, available].map(numberOrZero)
}

/**
 * Redeems a code for a membership, credits or 啾币.
 *
 * After a lost reply or a server error, the app does not know whether the code was redeemed. It then compares the
 * user's balances with those from before the request: if one has grown, the code was redeemed.
 */
export async function redeemCode(cdk: string): Promise<ApiReply> {
  const before = await loadHoldings()
  const reply = await outcomeOf(api.redeemCdk({ cdk }))
  if (!isOutcomeUnknown(reply)) return reply
  const after = await loadHoldings()
  if (!before || !after) return { msg: '网络中断，请先查看权益是否到账，避免重复兑换' }
  if (after.some((value, index) => value > before[index])) return { code: 200 }
  return isReplyLost(reply) ? { msg: '网络中断，权益尚未到账，请重试' } : reply
}
