import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, numberOrZero, recordOrEmpty } from '@/api/replies'
import { toEpochSeconds } from '@/shell/formatters'

/** All that a code may add to; undefined while the service does not say. */
async function loadHoldings(): Promise<number[] | undefined> {
  const replies = await Promise.all([api.getUserInfo(), api.getChirpBalance()]).catch(() => [])
  if (!replies.length || !replies.every(isSuccess)) return undefined
  const [{ vip_expire_time = '', word_count }, { available }] = replies.map(({ data }) => recordOrEmpty(data))
  return [toEpochSeconds(vip_expire_time), word_count, available].map(numberOrZero)
}

/** Without a clear answer the code may have counted all the same: what its owner has by then decides. */
export async function redeemCode(cdk: string): Promise<ApiReply> {
  const before = await loadHoldings()
  const reply = await outcomeOf(api.redeemCdk({ cdk }))
  if (!isOutcomeUnknown(reply)) return reply
  const after = await loadHoldings()
  if (!before || !after) return { msg: '网络中断，请先查看权益是否到账，避免重复兑换' }
  if (after.some((value, kind) => value > before[kind])) return { code: 200 }
  return isReplyLost(reply) ? { msg: '网络中断，权益尚未到账，请重试' } : reply
}
