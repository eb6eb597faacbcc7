import { cancelledText, maybeChargedText, type PurchaseKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { ensureLogin } from './ensure-login'
import { showAlert } from './dialogs'
import { promptPurchase, requiredPurchase, type Purchase } from './purchase-prompts'

interface PaidFailure {
  message: string
  /** Words in `message` which show that credits or a membership are missing. If left out, no purchase is offered. */
  purchaseKeywords?: PurchaseKeywords
  isWanted: IsWanted
  /**
   * Shows `message` on the page. Not called if the login page, the offer of a purchase or an alert explains the
   * failure already.
   */
  showMessage: (message: string) => void
  /** Replaces the usual dialog that offers a purchase. */
  offerPurchase?: (purchase: Purchase, message: string) => void
}

const noKeywords: PurchaseKeywords = { credits: [], membership: [] }

/**
 * Tells the user why a paid request has failed. If the login has expired, only the login page opens. If credits or a
 * membership are missing, the app only offers to buy them. Any other failure is shown with `showMessage`, or in an
 * alert if credits may have been charged.
 *
 * Users who have left the page are told nothing. Resolves with the way in which the user was told.
 */
export async function reportFailedRun(failed: PaidFailure) {
  const {
    message,
    purchaseKeywords = noKeywords,
    isWanted,
    showMessage,
    offerPurchase = promptPurchase,
  } = failed
  if (!isWanted()) return 'left'
  if (message !== cancelledText && !(await ensureLogin())) return 'login'
  if (!isWanted()) return 'left'
  const purchase = requiredPurchase(message, purchaseKeywords)
  if (purchase) {
    offerPurchase(purchase, message)
    return 'purchase'
  }
  // This text is too long for a toast, which `showMessage` may use.
  if (message === maybeChargedText) void showAlert(message)
  else showMessage(message)
  return 'shown'
}
