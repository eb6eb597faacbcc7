import type { Article } from '@/api/records/article'
import type { ApiReply } from '@/api/records/reply'

/** The article in a reply, which comes in several forms; undefined when it holds none. */
export function articleIn(reply: ApiReply): Article | undefined {
  const found: any = lookFor(reply)
  return found?.id ? found : undefined
}

function lookFor(reply: ApiReply) {
  const { success, code, data, article, id, title, content } = reply
  if (success && data) return data
  if (code === 0 || Number(code) === 200) return data || article || reply
  const isBare = !('success' in reply || 'code' in reply)
  return isBare || (id && title && content) ? reply : undefined
}
