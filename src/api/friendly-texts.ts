import { showGlobalToast } from '@/platform/dialogs'
import {
  containsAny,
  friendlyErrorNetworkKeywords,
  networkText,
  networkCauseKeywords,
  membershipKeywords,
  sensitiveContentKeywords,
  creditKeywords,
} from './failure-keywords'

const sensitiveContentText =
  '创作思路/模板设定/笔名/书名等内容包含敏感信息，请检查修改后重新提交（本次失败不消耗您的字数，放心重试）！'

const mentionsExpiredMembership = (text: string) =>
  text.includes('会员') && containsAny(text, ['过期', '到期'])

/**
 * Returns the text to show for an error message. Technical messages are replaced by `networkText`, but messages about
 * credits or a membership are always kept.
 */
export function convertToFriendlyMessage<T>(message: T): T | string {
  if (typeof message !== 'string') return message
  if (containsAny(message, [...creditKeywords, ...membershipKeywords]) || mentionsExpiredMembership(message))
    return message
  return containsAny(message.toLowerCase(), networkCauseKeywords) ? networkText : message
}

/**
 * Shows a toast that says why a call failed, and returns its text. `fallback` replaces technical messages about the
 * network. It also replaces refusals by the service, unless they are about credits, a membership or sensitive
 * content.
 */
export function showFriendlyError(error: any, fallback = networkText): string {
  const text = friendlyErrorText(error ?? {}, fallback)
  showGlobalToast(text, { duration: 3000 })
  return text
}

function friendlyErrorText(error: any, fallback: string): string {
  const refusal = error.response?.data?.msg
  if (refusal && typeof refusal === 'string') {
    if (containsAny(refusal, [...creditKeywords, ...membershipKeywords])) return refusal
    return containsAny(refusal, sensitiveContentKeywords) ? sensitiveContentText : fallback
  }
  if (typeof error.message === 'string' && containsAny(error.message, friendlyErrorNetworkKeywords))
    return fallback
  return convertToFriendlyMessage(error.message || error.msg || error.friendlyMessage || fallback)
}
