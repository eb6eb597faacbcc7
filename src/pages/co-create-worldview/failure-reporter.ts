import { creationRefusalKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { reportPaidFailure } from '@/shell/report-paid-failure'

/**
 * Returns a function that tells the user why AI has written or drawn nothing. The message can have a prefix that says
 * what has failed.
 */
export const failureReporter =
  (isWanted: IsWanted, showMessage: (text: string) => void) =>
  (message: string, prefix = '') =>
    reportPaidFailure({
      message,
      purchaseKeywords: creationRefusalKeywords,
      isWanted,
      showMessage: () => showMessage(prefix + message),
    })
