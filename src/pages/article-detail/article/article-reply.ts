import type { Article } from '@/api/records/article'
import type { ApiReply } from '@/api/records/reply'

/**
 * Returns the article in a reply, or undefined if there is none. The article can be in `data` or `article`, or be the
 * reply itself.
 */
export function articleIn(reply: ApiReply): Article | undefined {
  const found: any = articleCandidate(reply)
  return found?.id ? found : undefined
}

function articleCandidate(reply: ApiReply) {
  const { success, code, data, article, id, title, content } = reply
  if (success && data) return data
  if (code === 0 || Number(code) === 200) return data || article || reply
  const isBare = !('success' in reply || 'code' in reply)
  return isBare || (id && title && content) ? reply : undefined
}
