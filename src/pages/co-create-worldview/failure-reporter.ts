import { creationRefusalKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { reportFailedRun } from '@/shell/report-failed-run'

/**
 * Returns a function that tells the user why AI has written or drawn nothing. The message can have a prefix that says
 * what has failed.
 */
export const failureReporter =
  (isWanted: IsWanted, showMessage: (text: string) => void) =>
  (message: string, prefix = '') =>
    reportFailedRun({
      message,
      purchaseKeywords: creationRefusalKeywords,
      isWanted,
      showMessage: () => showMessage(prefix + message),
    })
