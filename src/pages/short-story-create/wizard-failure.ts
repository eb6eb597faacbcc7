import {
  containsAny,
  networkText,
  sensitiveContentKeywords,
  storyWizardNetworkKeywords,
  storyWizardRefusalKeywords,
} from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import { isHttpStatusText } from '@/api/replies'
import { showToast, type ToastOptions } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { redirectToPurchase } from '@/shell/purchase-prompts'

export const messageIn = (failure: any): string =>
  String((typeof failure === 'string' ? failure : failure?.msg || failure?.message || failure?.error) || '')

/** What the author reads of a message that leads to no purchase. */
export function toastOf(message: string, fallback: string): ToastOptions {
  if (containsAny(message, sensitiveContentKeywords))
    return { title: '内容包含敏感信息，请检查修改后重试', duration: 2000 }
  if (containsAny(message.toLowerCase(), storyWizardNetworkKeywords))
    return { title: networkText, duration: 3000 }
  return { title: isHttpStatusText(message) || !message ? fallback : message, duration: 2000 }
}

export type TellFailure = (failure: unknown, fallback?: string) => unknown

export const failureTeller =
  (isWanted: StillWanted): TellFailure =>
  (failure, fallback = '生成失败') =>
    reportFailedRun({
      message: messageIn(failure),
      purchaseKeywords: storyWizardRefusalKeywords,
      isWanted,
      showMessage: (message) => showToast(toastOf(message, fallback)),
      offerPurchase: (purchase) => redirectToPurchase(purchase, isWanted),
    })
