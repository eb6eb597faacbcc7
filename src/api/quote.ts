import { showModal } from '@/platform/dialogs'
import { request } from '@/platform/http'
import { parseJson } from '@/platform/json'
import { getStorage } from '@/platform/storage'
import { serviceReply } from './outcomes'
import { cancelledText, networkText } from './failure-keywords'
import { API_BASE } from './origin'
import { hasSuccessCode, replyText } from './replies'

/** Generations whose price the user confirms before anything is sent, by endpoint file. */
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
  /** The price is an estimate that is settled later. */
  variable: boolean
  words: number | string
  balance?: number | string
  proof?: string
}

const timeout = 12_000
const unavailable = '无法获取本次报价'

/** Returns false once the page, drawer or sheet that waits for a result was closed. */
export interface StillWanted {
  (): boolean
  /** Called right before the request is sent, when the user has agreed to the price. */
  markSent?(): void
}

/** Passed to calls that cost credits. From `markSent` on, the device remembers that the user may have been charged. */
export type TrackedRequest = StillWanted & { markSent(): void }
/** For a free request that uses the same call as a paid one. */
export const untracked = (isWanted: StillWanted): TrackedRequest =>
  Object.assign(() => isWanted(), { markSent() {} })

/** A record or list, also a reactive one; files and forms are neither. */
const isPlain = (body: unknown) =>
  Array.isArray(body) || (typeof body === 'object' && Object.getPrototypeOf(body) === Object.prototype)

/** What the quote is asked for, or null for a request that has no price. */
function findQuoted(url: string, body: unknown) {
  if (!url.startsWith(`${API_BASE}/`) || url.includes('writing_proof=')) return null
  if (typeof body !== 'string' && !isPlain(body)) return null
  const [file = '', query = ''] = url.slice(API_BASE.length + 1).split(/\?(.*)/s)
  const stream = /(^|&)stream=1(&|$)/.test(query)
  if (file === 'generate_cover.php')
    return parseJson(body)?.action === 'ai_generate' ? { file, action: 'ai_generate', stream } : null
  const action = /(?:^|&)action=([a-z_]+)(?:&|$)/.exec(query)?.[1] ?? ''
  return QUOTED_ACTIONS[file]?.includes(action) ? { file, action, stream } : null
}

/** 0 is told, too. */
const isTold = (words: unknown) => (words ?? '') !== ''

async function askPrice(quoted: object): Promise<Quote> {
  const reply = await request({
    url: `${API_BASE}/writing_legacy_quote.php`,
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${getStorage('token')}` },
    data: quoted,
    timeout,
  }).catch(() => null)
  if (!reply && !navigator.onLine) throw new Error(networkText)
  const answer = reply && serviceReply(reply)
  const isAccepted = reply && reply.status >= 200 && reply.status < 300 && hasSuccessCode(answer)
  if (!isAccepted) throw new Error(replyText(answer, unavailable))
  if (!isTold(answer.data?.words)) throw new Error(unavailable)
  return answer.data
}

function priceText({ variable, words, balance }: Quote) {
  const price = variable
    ? `预计先核对或预扣 ${words} 字包，最终按原有规则结算。`
    : `本次配置费用 ${words} 字包。`
  return isTold(balance) ? `${price}\n当前可用 ${balance} 字包。` : price
}

/**
 * Resolves with what to send once the user has agreed to the price: the body as it was quoted and an address that
 * carries the proof. Requests without a price come back as they are. Rejects when nothing may be sent, which is also so
 * when the result is wanted no more.
 */
export async function confirmGenerationQuote(
  url: string,
  data?: unknown,
  isWanted: StillWanted = () => true,
): Promise<{ url: string; data: unknown }> {
  const sent = await agreeToPrice(url, data, isWanted)
  isWanted.markSent?.()
  return sent
}

async function agreeToPrice(url: string, data: unknown, isWanted: StillWanted) {
  const quoted = findQuoted(url, data ?? {})
  if (!quoted) return { url, data }
  const body = typeof data === 'string' ? data : JSON.stringify(data ?? {})
  const quote = await askPrice({ ...quoted, body })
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
  // The proof is the service's own text for its own address: another encoding would be another proof.
  const proof = `writing_client=v2&writing_proof=${quote.proof}`
  return { url: `${url}${url.includes('?') ? '&' : '?'}${proof}`, data: body }
}
