import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { replyText } from '@/api/replies'
import { switchTab } from '@/platform/pages'
import { showAlert } from '@/shell/dialogs'

const paymentRequired = 402
const forbidden = 403

function fallbackFor({ code, data }: ApiReply): { text: string; isPurchase: boolean } {
  if (Number(code) === forbidden && data?.redirect === '/vip')
    return { text: 'VIP已到期，请续费', isPurchase: true }
  if (Number(code) === paymentRequired) return { text: '字包不足，请先充值字包', isPurchase: true }
  return { text: '生成失败', isPurchase: false }
}

/**
 * Tells the user why AI does not write or read the chapter. If credits or a membership are missing, opens the page
 * that sells them.
 */
export async function handleRunRefusal(reply: ApiReply, isWanted: StillWanted) {
  const { text, isPurchase } = fallbackFor(reply)
  await showAlert(replyText(reply, text))
  if (isPurchase && isWanted()) await switchTab('/pages/vip/vip')
}
