import type { IsWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { switchTab } from '@/platform/pages'
import { showAlert } from '@/shell/dialogs'

const paymentRequired = 402
const forbidden = 403

function fallbackFor({ code, data }: ApiReply, failedText: string): { text: string; needsPurchase: boolean } {
  if (Number(code) === forbidden && data?.redirect === '/vip')
    return { text: 'VIP已到期，请续费', needsPurchase: true }
  if (Number(code) === paymentRequired) return { text: '字包不足，请先充值字包', needsPurchase: true }
  return { text: failedText, needsPurchase: false }
}

/**
 * Tells the user why the service has refused a request that costs credits. If credits or a membership are missing,
 * opens the page that sells them. `failedText` is shown if the service gives no reason.
 */
export async function handleRunRefusal(reply: ApiReply, isWanted: IsWanted, failedText: string) {
  const { text, needsPurchase } = fallbackFor(reply, failedText)
  await showAlert(readableReason(reply) || text)
  if (needsPurchase && isWanted()) await switchTab('/pages/vip/vip')
}
