import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, withoutCodeZero } from '@/api/replies'

/**
 * Treats every field beside the message as data. Pass this to `hasRequestedData` for replies about author contracts.
 */
export const anyField = () => true

/**
 * Whether the service has refused a request about author contracts. Code 0 with a reason is a refusal only if no data
 * comes with it.
 */
export const hasDeclined = (reply: ApiReply) =>
  readableReason(reply) ? !hasRequestedData(reply, anyField) : isRefused(withoutCodeZero(reply))
