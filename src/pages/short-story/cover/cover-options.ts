import { serviceReply, refusalReason } from '@/api/outcomes'
import { containsAny, networkText, generationNetworkKeywords } from '@/api/failure-keywords'
import { postPaidCall } from '@/api/paid-request'
import { isSuccess, isHttpStatusText, replyText } from '@/api/replies'
import { updateWorkCover, type NewCover } from '@/components/cover/update-work-cover'
import type { CoverEditorOptions } from '@/components/cover/useCoverEditor'
import type { HttpReply } from '@/platform/http'
import { showNotice } from '@/shell/dialogs'
import { friendlyShortStoryError } from '../story-requests'

const sensitiveCode = 4003
const sensitiveText =
  '创作思路/模板设定/笔名/书名等内容包含敏感信息，请检查修改后重新提交（本次失败不消耗您的字数，放心重试）！'

function reasonOf(failure: any): string {
  const text = typeof failure === 'string' ? failure : replyText(failure, '生成失败')
  if (isHttpStatusText(text)) return '请求失败'
  return containsAny(text.toLowerCase(), generationNetworkKeywords) ? networkText : text
}

function saveFailureIn(reply: HttpReply | null, isOwn: boolean) {
  if (!reply) return '网络错误'
  const { status, data } = reply
  if (status !== 200 && isOwn) return `服务器错误: ${status}`
  if (status !== 200 || !data) return refusalReason(serviceReply(reply), '请求失败')
  if (typeof data !== 'object') return '服务器返回数据格式错误'
  return isSuccess(data) ? undefined : replyText(data, '修改失败')
}

const generateShortStoryCover: CoverEditorOptions['generate'] = async (coverRequest, paidRequest) => {
  const reply = await postPaidCall('generate_cover.php', coverRequest, paidRequest)
  const reason = Number(reply.code) === sensitiveCode ? sensitiveText : String(reply.error || '')
  return { ...reply, msg: reply.msg || reply.message || reason }
}

async function applyStoryCover(storyId: string, cover: NewCover) {
  const reply = await updateWorkCover(storyId, cover).catch(() => null)
  return friendlyShortStoryError(saveFailureIn(reply, cover.isOwn))
}

export const storyCoverOptions = (storyId: string): CoverEditorOptions => ({
  workId: storyId,
  priceDialog: { title: '确认生成', confirmText: '确定' },
  generate: generateShortStoryCover,
  failureTextOf: reasonOf,
  save: (cover) => applyStoryCover(storyId, cover),
  showMessage: (text) => showNotice(text, 'error'),
  // If the service's message contains one of these keywords, the app offers to buy credits or a membership. For this
  // cover there are none, so the app only shows the message.
  purchaseKeywords: { credits: [], membership: [] },
  picker: { maxBytes: Infinity, reportsCancel: false },
  skipsCropping: true,
})
