import { ref, shallowRef } from 'vue'
import { unavailableArticleKeywords, containsAny } from '@/api/failure-keywords'
import type { ArticleComment } from '@/api/records/article'
import type { ApiReply } from '@/api/records/reply'
import { replyText } from '@/api/replies'
import { quoteReply } from '@/components/comments/reply-quote'
import { useTextDraft } from '@/composables/useTextDraft'
import { showToast } from '@/platform/dialogs'
import { showAlert } from '@/shell/dialogs'
import { readUser } from '@/shell/session'
import { reportOutcome } from '@/shell/report-outcome'
import { requireUsername, requirePhone, requireLogin } from './gates'
import { createSenders } from './sending'
import type { Comments } from './useComments'

export const maxTextLength = 100

function requireValidText(text: string, textKind: string) {
  if (text.length > maxTextLength) showToast(`${textKind}内容不能超过${maxTextLength}字`)
  return text.trim() !== '' && text.length <= maxTextLength && requirePhone(textKind)
}

interface ArticlePage {
  articleId: string
  loadArticle: () => Promise<void>
  comments: Comments
}

/** The sheets in which the user writes comments and replies. The text is kept until the service has accepted it. */
export function usePosting({ articleId, loadArticle, comments }: ArticlePage) {
  const { sendComment, sendReply } = createSenders(articleId, comments)
  /** True while the service reviews a comment or a reply, which can take some seconds. */
  const isPosting = ref(false)
  function trackPosting(request: Promise<ApiReply>) {
    isPosting.value = true
    return request.finally(() => (isPosting.value = false))
  }

  const isCommentSheetOpen = ref(false)
  const commentDraft = useTextDraft('article_comment', () => articleId)
  const openCommentSheet = () => (isCommentSheetOpen.value = requireLogin())

  const commentBody = (text: string) => {
    const { id: user_id = 0, username } = readUser() ?? {}
    return { article_id: articleId, content: text.trim(), user_id, username }
  }
  // The app may have been closed while a comment was being sent. If the service has published that comment, its draft
  // is deleted.
  void commentDraft.send((text) => sendComment.findCreated(commentBody(text)).catch(() => undefined))

  /** Posts a comment. Returns true if the service has accepted it, so that the draft can be deleted. */
  async function checkAndSendComment(text: string): Promise<boolean> {
    if (!requireValidText(text, '评论') || !requireUsername()) return false
    const request = trackPosting(sendComment(commentBody(text)))
    const reply = await reportOutcome(request, { refusalText: '评论失败', showMessage: showRefusal })
    if (!reply) return false
    showToast({ title: replyText(reply, '评论成功'), icon: 'success' })
    isCommentSheetOpen.value = false
    void comments.reloadAfterPosting(false, true)
    return true
  }
  const postComment = () => commentDraft.send(checkAndSendComment)

  async function showRefusal(reason: string) {
    if (!containsAny(reason, unavailableArticleKeywords)) return showToast(reason)
    await showAlert('该文章暂时无法评论，可能是系统同步问题。请稍后重试或刷新页面。')
    await loadArticle()
  }

  const isReplySheetOpen = ref(false)
  /**
   * `parent` is the comment below which the reply will appear. `answeredReply` is set if the user answers another
   * reply.
   */
  const replyTarget = shallowRef<{ parent: ArticleComment; answeredReply?: ArticleComment }>()

  function openReplySheet(parent: ArticleComment, answeredReply?: ArticleComment) {
    if (!requireLogin()) return
    replyTarget.value = { parent, answeredReply }
    isReplySheetOpen.value = true
  }

  /**
   * Posts a reply to `replyTarget`. Returns true if the service has accepted it, so that the draft can be deleted.
   */
  async function postReply(text: string): Promise<boolean> {
    if (!replyTarget.value || !requireValidText(text, '回复')) return false
    const { parent, answeredReply } = replyTarget.value
    const content = answeredReply ? quoteReply(answeredReply, text.trim()) : text.trim()
    const body = { parent_id: parent.id, content, reply_to_id: answeredReply?.id ?? null }
    const failedText = '回复失败'
    const reply = await reportOutcome(trackPosting(sendReply(body)), {
      refusalText: failedText,
      noReplyText: failedText,
    })
    if (!reply) return false
    showToast({ title: replyText(reply, '回复成功'), icon: 'success' })
    void comments.reloadAfterPosting(true, Number(reply.data?.status) === 1)
    return true
  }

  return {
    isPosting,
    isCommentSheetOpen,
    commentText: commentDraft.text,
    openCommentSheet,
    postComment,
    isReplySheetOpen,
    replyTarget,
    openReplySheet,
    postReply,
  }
}
