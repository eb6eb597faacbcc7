import { convertToFriendlyMessage } from '@/api'
import {
  containsAny,
  networkText,
  generationNetworkKeywords,
  outlineRefusalKeywords,
} from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { isHttpStatusText } from '@/api/replies'
import { reportFailedRun } from '@/shell/report-failed-run'
import { showPageAlert } from './page-dialogs'

interface WizardHandle {
  isWanted: IsWanted
  /** Closes the wizard. Called when the user is asked to buy credits or a membership. */
  close: () => void
}

/** Returns `fallback` if the message is empty or a bare HTTP status, which tells users nothing. */
export const readableMessage = (message: string, fallback: string) =>
  isHttpStatusText(message) ? fallback : message || fallback

/**
 * Tells the user why the AI could not write a text for a wizard. If credits or a membership are missing, the user is
 * offered to buy them.
 */
export async function routeGenerationError(message: string, { isWanted, close }: WizardHandle) {
  const isNetwork = containsAny(message.toLowerCase(), generationNetworkKeywords)
  const reportedAs = await reportFailedRun({
    message: isNetwork ? networkText : message,
    purchaseKeywords: outlineRefusalKeywords,
    isWanted,
    showMessage: (text) => showPageAlert(convertToFriendlyMessage(text)),
  })
  if (reportedAs === 'purchase') close()
}
