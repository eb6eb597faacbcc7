import { cancelledText, maybeChargedText, type PurchaseKeywords } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import { checkLogin } from './check-login'
import { showAlert } from './dialogs'
import { promptPurchase, purchaseFor, type Purchase } from './purchase-prompts'

interface FailedRun {
  message: string
  /** Which purchase the message may lead to; none where they are left out. */
  purchaseKeywords?: PurchaseKeywords
  isWanted: StillWanted
  /** Tells what no other page or question tells already. */
  showMessage: (message: string) => void
  /** For pages that lead to a purchase in a way of their own. */
  offerPurchase?: (purchase: Purchase, message: string) => void
}

const noWords: PurchaseKeywords = { credits: [], membership: [] }

/**
 * A paid run has failed: its author hears of it once, by the login page when the login has ended, by the question of a
 * purchase, or in the words of the page. Whoever has left hears nothing. Resolves with the way it was told.
 */
export async function reportFailedRun(failed: FailedRun) {
  const {
    message,
    purchaseKeywords = noWords,
    isWanted,
    showMessage,
    offerPurchase = promptPurchase,
  } = failed
  if (!isWanted()) return 'left'
  if (message !== cancelledText && !(await checkLogin())) return 'login'
  if (!isWanted()) return 'left'
  const purchase = purchaseFor(message, purchaseKeywords)
  if (purchase) {
    offerPurchase(purchase, message)
    return 'purchase'
  }
  // Takes longer to read than a toast of the page may stay.
  if (message === maybeChargedText) void showAlert(message)
  else showMessage(message)
  return 'said'
}
