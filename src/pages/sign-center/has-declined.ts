import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, withoutCodeZero } from '@/api/replies'

/** Here any field beside a reason is an answer. */
export const anyField = () => true

/** Here 0 is a refusal only where a reason is all that comes with it. */
export const hasDeclined = (reply: ApiReply) =>
  readableReason(reply) ? !hasRequestedData(reply, anyField) : isRefused(withoutCodeZero(reply))
