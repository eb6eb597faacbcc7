import { api } from '@/api'
import { containsAny, type PurchaseKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { replyData, isHttpStatusText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { switchTab } from '@/platform/pages'
import { showConfirm } from './dialogs'

const lowBalance = 10_000
const adviceIntervalMs = 60_000
const noticeMs = 1500
let lastAdviceTime = 0

interface PurchaseOffer {
  title: string
  isWanted?: IsWanted
  confirmText?: string
  cancelText?: string
}

export async function offerPurchase(text: string, offer: PurchaseOffer) {
  if (await showConfirm(text, { confirmText: '去开通', ...offer })) await switchTab('/pages/vip/vip')
}

export type Purchase = 'credits' | 'membership'

/**
 * Offers a purchase after the service has refused a request because credits or a membership are missing. `text` is
 * the reason that the service gave, if any.
 */
export function promptPurchase(kind: Purchase = 'credits', text = '') {
  const [title, content] =
    kind === 'membership'
      ? ['需要开通会员', '您的会员未开通或已过期，开通后即可继续使用该功能。是否前往会员中心？']
      : ['字包余额不足', '字包余额不足，购买字包后即可继续生成。是否前往会员中心？']
  void offerPurchase(isHttpStatusText(text) ? content : text || content, { title })
}

/**
 * Tells the user in a toast what is missing, then opens the VIP page without asking. If the user has left the current
 * page meanwhile, the VIP page does not open.
 */
export function redirectToPurchase(purchase: Purchase, isWanted: IsWanted) {
  const reason = purchase === 'credits' ? '字数不足' : '会员已过期'
  showToast({ title: `${reason}，正在跳转到VIP中心...`, duration: noticeMs })
  setTimeout(() => isWanted() && switchTab('/pages/vip/vip'), noticeMs)
}

/**
 * Returns what the user has to buy after a paid request was refused, or undefined if the refusal has another reason.
 */
export function requiredPurchase(
  message: string,
  { credits, membership }: PurchaseKeywords,
): Purchase | undefined {
  if (containsAny(message, credits)) return 'credits'
  return containsAny(message, membership) ? 'membership' : undefined
}

export interface AdviceOutcome {
  /** Always true: the user may be advised to buy credits or a membership, but can go on without them. */
  ok: true
  prompted: boolean
  credits: number | null
  isVip: boolean
}

interface AdviceOptions {
  action?: string
  isWanted?: IsWanted
}

/**
 * Call this before the user creates something that costs credits. Users without a membership or with few credits are
 * advised to buy them first, at most once a minute.
 */
export async function adviseBeforeCreation({
  action = '创作',
  isWanted,
}: AdviceOptions = {}): Promise<AdviceOutcome> {
  const { word_count: balance, is_vip } = replyData(await api.getUserInfo().catch(() => null))
  if (balance === undefined || balance === null)
    return { ok: true, prompted: false, credits: null, isVip: true }

  const credits = Number(balance) || 0
  const isVip = Boolean(is_vip) && String(is_vip) !== '0'
  const isLow = credits < lowBalance
  const now = Date.now()
  if ((isVip && !isLow) || now - lastAdviceTime < adviceIntervalMs)
    return { ok: true, prompted: false, credits, isVip }

  lastAdviceTime = now
  const lines = [
    !isVip && '· 您当前未开通会员（或会员已过期），建议先开通，创作过程会更顺畅。',
    isLow &&
      `· 当前字包余额 ${credits.toLocaleString('en-US')}，低于 1 万。${action}过程中会持续消耗字包（生成设定、文案等），建议先补充充足字包，避免创作中途因字包不足被迫中断。`,
    '',
    '是否前往会员中心？',
  ]
  const title = isVip ? '字包可能不足' : '建议先开通会员'
  const content = lines.filter((line) => line !== false).join('\n')
  void offerPurchase(content, { title, cancelText: '继续创作', isWanted })
  return { ok: true, prompted: true, credits, isVip }
}
