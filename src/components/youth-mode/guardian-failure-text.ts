import { networkText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { failureText } from '@/composables/account-flow'

/**
 * Returns the text to show if a request of a guardian fails: the reason that the service gives, a text about the
 * network, or `fallback`.
 */
export const guardianFailureText = (reply: ApiReply, fallback: string) =>
  readableReason(reply) || failureText(reply, fallback, networkText)
