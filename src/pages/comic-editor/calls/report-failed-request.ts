import { cancelledText, maybeChargedText } from '@/api/failure-keywords'
import { showAlert } from '@/shell/dialogs'

/**
 * Shows why a request that costs credits has failed. Shows nothing if the user chose to wait for the previous
 * request. The warning that credits may have been charged opens a dialog, since a toast would disappear too soon.
 */
export function reportFailedRequest(reason: string, showMessage: (text: string) => void, prefix = '') {
  if (reason === cancelledText) return
  if (reason === maybeChargedText) void showAlert(reason)
  else showMessage(prefix + reason)
}
