import { containsAny, generationNetworkKeywords, networkText } from '@/api/failure-keywords'
import { isHttpStatusText } from '@/api/replies'

/** Returns the message for a generation or creation that failed. Technical errors are replaced by a readable text. */
export function creationErrorText(error: any, fallback = '操作失败'): string {
  const message = String((typeof error === 'string' ? error : error?.msg || error?.message) || fallback)
  if (containsAny(message.toLowerCase(), generationNetworkKeywords)) return networkText
  return isHttpStatusText(message) ? fallback : message
}
