import { isUnanswered } from '@/api/answers'
import type { ApiReply } from '@/api/records/reply'

interface PaidRequest {
  /** What is asked about. */
  subject: unknown
  ask: () => Promise<ApiReply>
  /** What the service keeps of it; undefined when there is nothing. Nobody asks again where it rejects. */
  find: () => Promise<ApiReply | undefined>
}

/**
 * For what the service makes, keeps and is paid for. Where it has not answered it is looked for, at once and before
 * anybody pays for the same again.
 */
export function askOnce() {
  let unanswered: unknown

  return async ({ subject, ask, find }: PaidRequest): Promise<ApiReply> => {
    const found = unanswered === subject ? await find() : undefined
    if (found) return found
    const reply = await ask().catch((failure) => failure)
    if (!isUnanswered(reply)) return reply
    unanswered = subject
    return (await find()) ?? reply
  }
}
