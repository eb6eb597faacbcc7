import { creationRefusalKeywords } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import { reportFailedRun } from '@/shell/report-failed-run'

/** Tells why the service has written or drawn nothing for the world; a prefix may say what has failed. */
export const failureReporter =
  (isWanted: StillWanted, show: (text: string) => void) =>
  (message: string, prefix = '') =>
    reportFailedRun({
      message,
      purchaseKeywords: creationRefusalKeywords,
      isWanted,
      showMessage: () => show(prefix + message),
    })
