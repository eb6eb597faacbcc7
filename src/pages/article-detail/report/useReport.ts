import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { ArticleComment } from '@/api/records/article'
import { replyText } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { reportOutcome } from '@/shell/report-outcome'

export interface Report {
  reason: string
  description: string
}

export function useReport(articleId: string) {
  const isReportOpen = ref(false)
  /** The reported comment or reply, or null if the user reports the article itself. */
  const reportedComment = shallowRef<ArticleComment | null>(null)

  function openReport(comment: ArticleComment | null = null) {
    reportedComment.value = comment
    isReportOpen.value = true
  }

  /** Returns true if the service has accepted the report, so that the sheet can close. */
  async function sendReport({ reason, description }: Report): Promise<boolean> {
    if (!reason) {
      showToast('请选择举报原因')
      return false
    }
    const report = { article_id: articleId, reason, description }
    const request = reportedComment.value
      ? api.reportComment({ comment_id: reportedComment.value.id, ...report })
      : api.reportArticle(report)
    const failedText = '举报失败'
    const reply = await reportOutcome(request, { refusalText: failedText, noReplyText: failedText })
    if (reply) showToast({ title: replyText(reply, '举报成功'), icon: 'success' })
    return Boolean(reply)
  }

  return { isReportOpen, reportedComment, openReport, sendReport }
}
