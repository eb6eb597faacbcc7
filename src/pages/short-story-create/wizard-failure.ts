import {
  containsAny,
  networkText,
  sensitiveContentKeywords,
  shortStoryWizardNetworkKeywords,
  shortStoryWizardRefusalKeywords,
} from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { isHttpStatusText } from '@/api/replies'
import { showToast, type ToastOptions } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { redirectToPurchase } from '@/shell/purchase-prompts'

export const failureMessage = (failure: any): string =>
  String((typeof failure === 'string' ? failure : failure?.msg || failure?.message || failure?.error) || '')

/**
 * Returns the toast for a failure. It is not used if credits or a membership are missing: `createFailureReporter`
 * opens the page for purchases then.
 */
export function failureToast(message: string, fallback: string): ToastOptions {
  if (containsAny(message, sensitiveContentKeywords))
    return { title: '内容包含敏感信息，请检查修改后重试', duration: 2000 }
  if (containsAny(message.toLowerCase(), shortStoryWizardNetworkKeywords))
    return { title: networkText, duration: 3000 }
  return { title: isHttpStatusText(message) || !message ? fallback : message, duration: 2000 }
}

export type ReportFailure = (failure: unknown, fallback?: string) => unknown

export const createFailureReporter =
  (isWanted: IsWanted): ReportFailure =>
  (failure, fallback = '生成失败') =>
    reportFailedRun({
      message: failureMessage(failure),
      purchaseKeywords: shortStoryWizardRefusalKeywords,
      isWanted,
      showMessage: (message) => showToast(failureToast(message, fallback)),
      offerPurchase: (purchase) => redirectToPurchase(purchase, isWanted),
    })
