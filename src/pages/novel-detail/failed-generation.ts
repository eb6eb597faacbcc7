import { convertToFriendlyMessage } from '@/api'
import {
  containsAny,
  networkText,
  generationNetworkKeywords,
  outlineRefusalKeywords,
} from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import { isHttpStatusText } from '@/api/replies'
import { reportFailedRun } from '@/shell/report-failed-run'
import { showPageAlert } from './page-dialogs'

interface Waiting {
  isWanted: StillWanted
  /** The wizard that waits makes way for the question of a purchase. */
  close: () => void
}

/** A bare status is nothing that an author could read. */
export const readableMessage = (message: string, fallback: string) =>
  isHttpStatusText(message) ? fallback : message || fallback

/** A wizard of the workspace has paid for a run that failed, or would have. */
export async function reportFailedGeneration(message: string, { isWanted, close }: Waiting) {
  const isNetwork = containsAny(message.toLowerCase(), generationNetworkKeywords)
  const told = await reportFailedRun({
    message: isNetwork ? networkText : message,
    purchaseKeywords: outlineRefusalKeywords,
    isWanted,
    showMessage: (text) => showPageAlert(convertToFriendlyMessage(text)),
  })
  if (told === 'purchase') close()
}
