import { containsAny, creationNetworkWords, interruptedText } from '@/api/failure-words'

/** What the author reads when a step of the creation has failed. */
export function creationErrorText(error: any, fallback = '操作失败'): string {
  const said = String((typeof error === 'string' ? error : error?.msg || error?.message) || fallback)
  return containsAny(said.toLowerCase(), creationNetworkWords) ? interruptedText : said
}
