import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, withoutCodeZero } from '@/api/replies'

/**
 * Pass this to `hasRequestedData`, which checks whether a reply contains data. Every field then counts as data,
 * except those that only describe the outcome, such as `code` and `message`. This is necessary because replies about
 * author contracts may contain only a single value, such as `url`.
 */
export const countsAnyField = () => true

/**
 * Whether the service has refused a request about author contracts. The service sends code 0 after refusals, but also
 * after some successes. It means a refusal if the reply contains a reason and no data.
 */
export const isContractRefusal = (reply: ApiReply) =>
  readableReason(reply) ? !hasRequestedData(reply, countsAnyField) : isRefused(withoutCodeZero(reply))
