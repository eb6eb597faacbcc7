import { isReplyLost } from '@/api/outcomes'
import { maybeChargedText } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { replyText } from '@/api/replies'
import { alertResult, showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { offerPurchase } from '@/shell/purchase-prompts'

const lostReplyText = `${maybeChargedText}\n\n如果分析仍在进行，完成后会出现在“拆书历史”中。`

/**
 * Tells the user why an analysis has failed. `failure` is the refusal of the service, or the error of the request.
 * The user is offered a membership after the code 403, and credits after 402.
 */
export function reportFailedAnalysis(failure: Partial<ApiReply>, isWanted: IsWanted) {
  const reason = replyText(failure as ApiReply, '')
  const isMaybeCharged = reason === maybeChargedText
  const message = isMaybeCharged ? lostReplyText : reason
  const code = Number(failure.code)
  const failedText = isReplyLost(failure) ? '网络异常，请检查网络后重试' : '拆书失败，请稍后重试'
  const showMessage = () => {
    if (code === 403) void offerPurchase(message || '该功能需要开通会员才能使用', { title: '提示' })
    else if (code === 402)
      void offerPurchase(message || '字数不足', { title: '字数不足', confirmText: '去购买' })
    else if (isMaybeCharged) void showAlert(message)
    else alertResult(failure, { failedText })
  }
  return reportFailedRun({ message, isWanted, showMessage })
}
