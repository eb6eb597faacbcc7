import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { promptPurchase } from '@/shell/purchase-prompts'

/** Why the character has not answered: for want of words the way leads to a purchase. */
export function tellFailedTurn(outcome: ApiReply | null | undefined, text: string) {
  // That a login has ended is said by the login page.
  if (!hasLoginToken()) return
  if (Number(outcome?.code) === 402) promptPurchase('words', readableReason(outcome))
  else void showAlert(text)
}
