import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { promptPurchase } from '@/shell/purchase-prompts'

/** Tells the user why the character has not replied. If they have too few credits, the dialog offers to buy some. */
export function showReplyFailure(outcome: ApiReply | null | undefined, text: string) {
  // The user needs no message if the login has expired: the login page has opened and says so.
  if (!hasLoginToken()) return
  if (Number(outcome?.code) === 402) promptPurchase('credits', readableReason(outcome))
  else void showAlert(text)
}
