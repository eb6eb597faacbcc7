import { isReplyLost } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'

/** Reads a rejected call like a refusal: in the service's own words, where it had any. */
export const refusalOf =
  (fallback: string) =>
  (failure: ApiError): ApiReply => ({
    code: 0,
    msg: (!isReplyLost(failure) && readableReason(failure)) || fallback,
  })
