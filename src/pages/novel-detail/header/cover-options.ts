import { api, convertToFriendlyMessage } from '@/api'
import { serviceReply } from '@/api/outcomes'
import {
  containsAny,
  coverNetworkKeywords,
  coverRefusalKeywords,
  networkText,
  sensitiveCoverKeywords,
} from '@/api/failure-keywords'
import type { Id } from '@/api/records/reply'
import { isSuccess, isHttpStatusText, replyText } from '@/api/replies'
import { updateWorkCover, type NewCover } from '@/components/cover/update-work-cover'
import type { CoverEditorOptions } from '@/components/cover/useCoverEditor'
import { showAlert } from '@/shell/dialogs'

const sensitiveText = '创作思路/模板设定/笔名/书名等内容包含敏感信息，请检查修改后重新提交'

function reasonOf(failure: any): string {
  const message = typeof failure === 'string' ? failure : failure?.msg || failure?.message
  if (!message || isHttpStatusText(message)) return '生成失败'
  if (containsAny(message.toLowerCase(), coverNetworkKeywords)) return networkText
  return containsAny(message, sensitiveCoverKeywords) ? sensitiveText : message
}

async function saveNovelCover(novelId: Id, cover: NewCover): Promise<string | undefined> {
  try {
    const reply = await updateWorkCover(novelId, cover)
    const { status } = reply
    const parsedReply = serviceReply(reply)
    if (cover.isOwn && status !== 200) return `服务器错误: ${status}`
    if (cover.isOwn && typeof parsedReply !== 'object') return '服务器返回数据格式错误'
    return isSuccess(parsedReply) ? undefined : replyText(parsedReply, '修改失败，请重试')
  } catch (failure: any) {
    return `修改失败：${convertToFriendlyMessage(failure?.message || '网络错误')}`
  }
}

export const novelCoverOptions = (novelId: Id): CoverEditorOptions => ({
  workId: novelId,
  priceDialog: { title: '提示', confirmText: '确定' },
  generate: api.generateCover,
  failureTextOf: reasonOf,
  save: (cover) => saveNovelCover(novelId, cover),
  showMessage: (text) => void showAlert(text, { confirmText: '确定' }),
  purchaseKeywords: coverRefusalKeywords,
})
