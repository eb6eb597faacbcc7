import { cancelledText, maybeChargedText } from '@/api/failure-keywords'
import { showAlert } from '@/shell/dialogs'

/**
 * Tells why an order has come to nothing. Whoever would rather wait for the last one knows it; what may have been paid for
 * takes longer to read than a message of the page stays.
 */
export function tellFailedOrder(reason: string, say: (text: string) => void, what = '') {
  if (reason === cancelledText) return
  if (reason === maybeChargedText) void showAlert(reason)
  else say(what + reason)
}
