import {
  containsAny,
  interruptedText,
  storyWizardNetworkWords,
  storyWizardSensitiveWords,
} from '@/api/failure-words'
import { isBareStatus } from '@/api/replies'
import type { ToastOptions } from '@/platform/dialogs'

export const messageIn = (failure: any): string =>
  String((typeof failure === 'string' ? failure : failure?.msg || failure?.message || failure?.error) || '')

/** What the author reads of a message that leads to no purchase. */
export function toastOf(message: string, fallback: string): ToastOptions {
  if (containsAny(message, storyWizardSensitiveWords))
    return { title: '内容包含敏感信息，请检查修改后重试', duration: 2000 }
  if (containsAny(message.toLowerCase(), storyWizardNetworkWords))
    return { title: interruptedText, duration: 3000 }
  return { title: isBareStatus(message) || !message ? fallback : message, duration: 2000 }
}
