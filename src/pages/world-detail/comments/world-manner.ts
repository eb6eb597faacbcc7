import { nameOf } from '@/components/comments/comment-author'
import { usualManner, type CommentManner } from '@/components/comments/comment-manner'
import { showToast } from '@/platform/dialogs'
import { worldAssetUrl } from '@/shell/asset-url'
import { formatRelativeMonthDay } from '@/shell/formatters'

const unreached = '网络错误，请稍后重试'

export const worldManner: CommentManner = {
  ...usualManner,
  whenEmpty: '暂无评论，快来抢沙发吧~',
  placeholder: '写下你的评论...',
  answering: (name) => `回复 ${name}...`,
  answered: (comment) => `回复 ${nameOf(comment)}`,
  stopAnswering: '取消',
  longest: 500,
  pictureUrl: worldAssetUrl,
  timeText: formatRelativeMonthDay,
  loadsAhead: 400,
  foldsReplies: true,
  repliesAtOnce: 20,
  askDeletion: '确定要删除这条评论吗？',
  keepsDeleted: true,
  failures: {
    add: [unreached, '评论失败'],
    like: [unreached, '操作失败'],
    remove: [unreached, '删除失败'],
    report: [unreached, '举报失败'],
  },
  reportDialog: { title: '举报评论', placeholder: '请输入举报原因', defaultReason: '' },
  needsReason: true,
  tellReported: () => showToast('举报已提交'),
}
