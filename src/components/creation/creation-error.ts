import { containsAny, generationNetworkKeywords, networkText } from '@/api/failure-keywords'
import { isHttpStatusText } from '@/api/replies'

/** What the author reads when a step of the creation has failed. */
export function creationErrorText(error: any, fallback = '操作失败'): string {
  const said = String((typeof error === 'string' ? error : error?.msg || error?.message) || fallback)
  if (containsAny(said.toLowerCase(), generationNetworkKeywords)) return networkText
  return isHttpStatusText(said) ? fallback : said
}
