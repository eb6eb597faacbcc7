import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, withoutCodeZero } from '@/api/replies'

/**
 * For `hasRequestedData`: every field of a reply except its message counts as data. Replies about author contracts
 * may contain only a single value, such as `url`.
 */
export const anyField = () => true

/**
 * Whether the service has refused a request about author contracts. The service sends code 0 after refusals, but also
 * after some successes. It means a refusal if the reply contains a reason and no data.
 */
export const hasDeclined = (reply: ApiReply) =>
  readableReason(reply) ? !hasRequestedData(reply, anyField) : isRefused(withoutCodeZero(reply))
