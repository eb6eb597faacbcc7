import { networkText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { failureText } from '@/composables/account-flow'

/** Why a guardian's wish was not granted: in the service's words when it has any. */
export const refusalText = (reply: ApiReply, fallback: string) =>
  readableReason(reply) || failureText(reply, fallback, networkText)
