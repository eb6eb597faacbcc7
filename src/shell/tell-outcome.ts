import type { ApiReply } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from './login-gates'

interface OutcomeTexts {
  done: string
  /** Told where the service refuses and does not say why. */
  refused: string
  /** Told when no answer came. */
  failed: string
}

/** Tells how a change went. True when the service has made it. */
export async function tellOutcome(
  request: Promise<ApiReply>,
  { done, refused, failed }: OutcomeTexts,
): Promise<boolean> {
  const reply = await request.catch(() => null)
  if (accepted(reply)) showToast({ title: done, icon: 'success' })
  // That a login has ended is said by the login page.
  else if (hasLoginToken()) showToast(reply ? replyText(reply, refused) : failed)
  return accepted(reply)
}
