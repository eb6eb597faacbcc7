import { showModal } from '@/platform/dialogs'
import { request } from '@/platform/http'
import { parseJson } from '@/platform/json'
import { getStorage } from '@/platform/storage'
import { serviceReply } from './outcomes'
import { cancelledText, networkText } from './failure-keywords'
import { API_BASE } from './origin'
import { hasSuccessCode, replyText } from './replies'

/**
 * The actions for which the service quotes a price, by endpoint file. AI does the work in each of them. The user
 * confirms the price before the request is sent. For `generate_cover.php` see `findQuotedAction`.
 */
export const QUOTED_ACTIONS: Record<string, string[]> = {
  'novel.php': [
    'generate_outline_stream',
    'generate_title_stream',
    'auto_select_template_stream',
    'generate_background',
    'generate_characters',
    'generate_plot',
    'generate_highlights',
  ],
  'chapter.php': [
    'generate_chapter_stream',
    'generate_content_stream',
    'generate_short_story_stream',
    'sync_chapter_info',
  ],
  'character_creator.php': ['ai_generate_name', 'ai_generate_profile'],
  'worldview.php': [
    'generate_text',
    'generate_map',
    'generate_continent_name',
    'generate_world_name',
    'generate_story_quest',
    'generate_story_name',
    'generate_chapter_quest',
    'start_character_meeting',
    'start_chapter_meeting',
  ],
}

interface Quote {
  title: string
  /** Whether the price is an estimate. The exact price is charged after the generation. */
  variable: boolean
  /** The price in credits. */
  words: number | string
  balance?: number | string
  /** Sent with the request, to prove that the user has agreed to this price. */
  proof?: string
}

const quoteTimeoutMs = 12_000
const noQuoteText = '无法获取本次报价'

/** Returns false once the page, drawer or sheet that waits for a result was closed. */
export interface IsWanted {
  (): boolean
  /** Called right before the request is sent, when the user has agreed to the price. */
  markSent?(): void
}

/**
 * Passed to calls that cost credits. They call `markSent` right before they send the request. The device then
 * remembers that the user may have been charged.
 */
export type RequestTracker = IsWanted & { markSent(): void }
/**
 * Some calls, such as drawing a cover, cost credits in one case and are free in another. This tracker is for the free
 * case: `markSent` does nothing, so the device does not remember a possible charge.
 */
export const asFreeRequest = (isWanted: IsWanted): RequestTracker =>
  Object.assign(() => isWanted(), { markSent() {} })

/** Whether the body is a plain record or a list. Files and FormData are neither, and never have a price. */
const isRecordOrList = (body: unknown) =>
  Array.isArray(body) || (typeof body === 'object' && Object.getPrototypeOf(body) === Object.prototype)

/**
 * Returns the action for which the service quotes a price; null if the request has no price, or if the user has
 * already confirmed it.
 */
function findQuotedAction(url: string, body: unknown) {
  if (!url.startsWith(`${API_BASE}/`) || url.includes('writing_proof=')) return null
  if (typeof body !== 'string' && !isRecordOrList(body)) return null
  const [file = '', query = ''] = url.slice(API_BASE.length + 1).split(/\?(.*)/s)
  const stream = /(^|&)stream=1(&|$)/.test(query)
  if (file === 'generate_cover.php')
    return parseJson(body)?.action === 'ai_generate' ? { file, action: 'ai_generate', stream } : null
  const action = /(?:^|&)action=([a-z_]+)(?:&|$)/.exec(query)?.[1] ?? ''
  return QUOTED_ACTIONS[file]?.includes(action) ? { file, action, stream } : null
}

/** 0 counts as a value: it is a valid price and a valid balance. */
const hasValue = (value: unknown) => (value ?? '') !== ''

async function loadQuote(quoteRequest: object): Promise<Quote> {
  const reply = await request({
    url: `${API_BASE}/writing_legacy_quote.php`,
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${getStorage('token')}` },
    data: quoteRequest,
    timeout: quoteTimeoutMs,
  }).catch(() => null)
  if (!reply && !navigator.onLine) throw new Error(networkText)
  const replyBody = reply && serviceReply(reply)
  const hasSucceeded = reply && reply.status >= 200 && reply.status < 300 && hasSuccessCode(replyBody)
  if (!hasSucceeded) throw new Error(replyText(replyBody, noQuoteText))
  if (!hasValue(replyBody.data?.words)) throw new Error(noQuoteText)
  return replyBody.data
}

function priceText({ variable, words, balance }: Quote) {
  const price = variable
    ? `预计先核对或预扣 ${words} 字包，最终按原有规则结算。`
    : `本次配置费用 ${words} 字包。`
  return hasValue(balance) ? `${price}\n当前可用 ${balance} 字包。` : price
}

/**
 * Asks the user to agree to the price of a generation. Resolves with the URL and the body to send. The URL then
 * contains a proof that the user has agreed, and the body is exactly the one for which the price was loaded. A
 * request without a price is returned unchanged.
 *
 * Rejects if the price could not be loaded, or if the user declines or has left the page. Then nothing may be sent.
 */
export async function confirmGenerationQuote(
  url: string,
  data?: unknown,
  isWanted: IsWanted = () => true,
): Promise<{ url: string; data: unknown }> {
  const confirmedRequest = await confirmPrice(url, data, isWanted)
  isWanted.markSent?.()
  return confirmedRequest
}

async function confirmPrice(url: string, data: unknown, isWanted: IsWanted) {
  const quotedAction = findQuotedAction(url, data ?? {})
  if (!quotedAction) return { url, data }
  const body = typeof data === 'string' ? data : JSON.stringify(data ?? {})
  const quote = await loadQuote({ ...quotedAction, body })
  if (!isWanted()) throw new Error(cancelledText)
  const { confirm } = await showModal({
    title: quote.title,
    content: priceText(quote),
    confirmText: '确认生成',
    closesOnOutsideTap: true,
    isWanted,
  })
  if (!confirm || !isWanted()) throw new Error(cancelledText)
  if (!quote.proof) return { url, data: body }
  // `quote.proof` shows the service that the user has agreed to the price. It is added exactly as the service has
  // sent it, because encoding would change it.
  const proofQuery = `writing_client=v2&writing_proof=${quote.proof}`
  return { url: `${url}${url.includes('?') ? '&' : '?'}${proofQuery}`, data: body }
}
