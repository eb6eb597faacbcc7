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
import { hasOwnName, hasPhone, isSignedIn } from './gates'
import { senders } from './sending'
import type { Comments } from './useComments'

export const longestText = 100

function isReady(text: string, what: string) {
  if (text.length > longestText) showToast(`${what}内容不能超过${longestText}字`)
  return text.trim() !== '' && text.length <= longestText && hasPhone(what)
}

interface Page {
  articleId: string
  loadArticle: () => Promise<void>
  comments: Comments
}

/** Writing a comment, or a reply. What was typed stays until the service has accepted it. */
export function usePosting({ articleId, loadArticle, comments }: Page) {
  const { sendComment, sendReply } = senders(articleId, comments)
  /** The service is reviewing what was sent. */
  const reviewing = ref(false)
  function send(request: Promise<ApiReply>) {
    reviewing.value = true
    return request.finally(() => (reviewing.value = false))
  }

  const writing = ref(false)
  const comment = useTextDraft('article_comment', () => articleId)
  const write = () => (writing.value = isSignedIn())

  const bodyOf = (text: string) => {
    const { id: user_id = 0, username } = readUser() ?? {}
    return { article_id: articleId, content: text.trim(), user_id, username }
  }
  // The phone may have closed the app before the service could say that it has it.
  void comment.send((text) => sendComment.findCreated(bodyOf(text)).catch(() => undefined))

  /** True when the service has taken it. */
  async function post(text: string): Promise<boolean> {
    if (!isReady(text, '评论') || !hasOwnName()) return false
    const request = send(sendComment(bodyOf(text)))
    const reply = await reportOutcome(request, { refusalText: '评论失败', showMessage: tellRefusal })
    if (!reply) return false
    showToast({ title: replyText(reply, '评论成功'), icon: 'success' })
    writing.value = false
    void comments.showPosted(false, true)
    return true
  }
  const postComment = () => comment.send(post)

  async function tellRefusal(reason: string) {
    if (!containsAny(reason, unavailableArticleKeywords)) return showToast(reason)
    await showAlert('该文章暂时无法评论，可能是系统同步问题。请稍后重试或刷新页面。')
    await loadArticle()
  }

  const answering = ref(false)
  /** The comment under which the reply will stand, and the reply that it answers, if it is one. */
  const answered = shallowRef<{ parent: ArticleComment; target?: ArticleComment }>()

  function answer(parent: ArticleComment, target?: ArticleComment) {
    if (!isSignedIn()) return
    answered.value = { parent, target }
    answering.value = true
  }

  /** True when the service has taken it. */
  async function postReply(text: string): Promise<boolean> {
    if (!answered.value || !isReady(text, '回复')) return false
    const { parent, target } = answered.value
    const content = target ? quoteReply(target, text.trim()) : text.trim()
    const body = { parent_id: parent.id, content, reply_to_id: target?.id ?? null }
    const noReplyText = '回复失败'
    const reply = await reportOutcome(send(sendReply(body)), { refusalText: noReplyText, noReplyText })
    if (!reply) return false
    showToast({ title: replyText(reply, '回复成功'), icon: 'success' })
    void comments.showPosted(true, Number(reply.data?.status) === 1)
    return true
  }

  return {
    reviewing,
    writing,
    comment: comment.text,
    write,
    postComment,
    answering,
    answered,
    answer,
    postReply,
  }
}
