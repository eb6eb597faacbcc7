import { cancelledText, maybeChargedText } from '@/api/failure-keywords'
import { showAlert } from '@/shell/dialogs'

/**
 * Tells why an order has come to nothing. Whoever would rather wait for the last one knows it; what may have been paid for
 * takes longer to read than a message of the page stays.
 */
export function reportFailedRequest(reason: string, showMessage: (text: string) => void, what = '') {
  if (reason === cancelledText) return
  if (reason === maybeChargedText) void showAlert(reason)
  else showMessage(what + reason)
}
