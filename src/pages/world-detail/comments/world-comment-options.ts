import { nameOf } from '@/components/comments/comment-author'
import { defaultCommentOptions, type CommentOptions } from '@/components/comments/comment-options'
import { showToast } from '@/platform/dialogs'
import { worldAssetUrl } from '@/shell/asset-url'
import { showAlert } from '@/shell/dialogs'
import { formatRelativeMonthDay } from '@/shell/formatters'

const networkErrorText = '网络错误，请稍后重试'

export const worldCommentOptions: CommentOptions = {
  ...defaultCommentOptions,
  emptyText: '暂无评论，快来抢沙发吧~',
  placeholder: '写下你的评论...',
  replyPlaceholder: (name) => `回复 ${name}...`,
  replyHeading: (comment) => `回复 ${nameOf(comment)}`,
  cancelReplyText: '取消',
  maxLength: 500,
  avatarUrl: worldAssetUrl,
  timeText: formatRelativeMonthDay,
  loadAheadPx: 400,
  foldsReplies: true,
  repliesPerPage: 20,
  deletionQuestion: '确定要删除这条评论吗？',
  showsDeletedComments: true,
  failureTexts: {
    add: [networkErrorText, '评论失败'],
    like: [networkErrorText, '操作失败'],
    remove: [networkErrorText, '删除失败'],
    report: [networkErrorText, '举报失败'],
  },
  reportDialog: { title: '举报评论', placeholder: '请输入举报原因', defaultReason: '' },
  needsReportReason: true,
  showReportedMessage: () => showToast('举报已提交'),
  // A comment that has to be reviewed first is not in the list yet.
  showSentMessage: ({ status }) => {
    if (Number(status ?? 1) === 0) return showAlert('评论已提交，正在审核中')
  },
}
