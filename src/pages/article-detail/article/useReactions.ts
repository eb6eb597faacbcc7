import { ref, watch, type Ref } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import type { ApiReply, ToggleReply } from '@/api/records/reply'
import { replyData, replyText } from '@/api/replies'
import { toggleOnce } from '@/composables/toggle-once'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'

/** Whether the reader likes and keeps the article. Only the service says so: nothing changes before it has answered. */
export function useReactions(articleId: string, article: Ref<Article | null>) {
  const like = useReaction(
    'is_liked',
    () => api.checkLike(articleId),
    () => api.likeArticle(articleId),
  )
  const favorite = useReaction(
    'is_favorite',
    () => api.checkFavorite(articleId),
    () => api.favoriteArticle(articleId),
  )
  watch(article, () => {
    void like.check()
    void favorite.check()
  })
  return { liked: like.isOn, toggleLike: like.toggle, kept: favorite.isOn, toggleFavorite: favorite.toggle }
}

type Answer = Promise<ApiReply<ToggleReply>>

function useReaction(field: 'is_liked' | 'is_favorite', ask: () => Answer, send: () => Answer) {
  const isOn = ref(false)

  async function look() {
    const reply = await ask()
    if (!reply?.success) throw reply
    return Boolean(replyData(reply)[field])
  }
  async function check() {
    isOn.value = await look().catch(() => isOn.value)
  }

  const once = toggleOnce()
  async function toggle() {
    if (!hasLoginToken()) return showToast('请先登录')
    const wasOn = isOn.value
    const noReplyText = '操作失败'
    const reply = await reportOutcome(once({ id: field, isOn: wasOn, send, loadIsOn: look }), {
      refusalText: noReplyText,
      noReplyText,
      isAccepted: ({ success }) => Boolean(success),
    })
    if (!reply) return
    isOn.value = Boolean(replyData(reply)[field] ?? !wasOn)
    const said = replyText(reply, '')
    if (said) showToast(said)
  }

  return { isOn, check, toggle }
}
