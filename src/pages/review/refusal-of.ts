import { isReplyLost } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'

/**
 * For `catch`: turns the error of a request into a refusal. Its text is the reason given by the service, or
 * `fallback`.
 */
export const refusalOf =
  (fallback: string) =>
  (failure: ApiError): ApiReply => ({
    code: 0,
    msg: (!isReplyLost(failure) && readableReason(failure)) || fallback,
  })
