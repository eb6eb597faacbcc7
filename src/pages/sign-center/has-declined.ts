import { hasTold } from '@/api/answers'
import type { ApiReply } from '@/api/records/reply'
import { isRefused, readableReason } from '@/api/replies'

/** Here 0 is a refusal only where a reason is all that comes with it. */
export function hasDeclined(reply: ApiReply) {
  const isVerdict = Number(reply.code) !== 0 || (!hasTold(reply) && readableReason(reply))
  return isRefused(isVerdict ? reply : { ...reply, code: undefined })
}
