import { ref, watch, type Ref } from 'vue'
import { api } from '@/api'
import type { Article } from '@/api/records/article'
import type { ApiReply, ToggleReply } from '@/api/records/reply'
import { replyData, replyText } from '@/api/replies'
import { createToggleSender } from '@/composables/toggle-once'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome } from '@/shell/report-outcome'

/**
 * Whether the user has liked the article, and has added it to the favorites. A tap changes the icon only after the
 * service has confirmed it.
 */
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
    void like.refresh()
    void favorite.refresh()
  })
  return {
    liked: like.isOn,
    toggleLike: like.toggle,
    favorited: favorite.isOn,
    toggleFavorite: favorite.toggle,
  }
}

type ToggleRequest = Promise<ApiReply<ToggleReply>>

function useReaction(
  field: 'is_liked' | 'is_favorite',
  loadState: () => ToggleRequest,
  send: () => ToggleRequest,
) {
  const isOn = ref(false)
  const ifNewest = useNewestRequest()

  async function checkIsOn() {
    const reply = await loadState()
    if (!reply?.success) throw reply
    return Boolean(replyData(reply)[field])
  }
  async function refresh() {
    isOn.value = (await ifNewest(checkIsOn().catch(() => undefined))) ?? isOn.value
  }

  const sendToggle = createToggleSender()
  async function toggle() {
    if (!hasLoginToken()) return showToast('请先登录')
    const wasOn = isOn.value
    const failedText = '操作失败'
    const reply = await reportOutcome(sendToggle({ id: field, isOn: wasOn, send, checkIsOn }), {
      refusalText: failedText,
      noReplyText: failedText,
      isAccepted: ({ success }) => Boolean(success),
    })
    if (!reply) return
    // If the state is still being loaded, ignore the reply, because it may be from before the tap.
    void ifNewest(Promise.resolve())
    isOn.value = Boolean(replyData(reply)[field] ?? !wasOn)
    const message = replyText(reply, '')
    if (message) showToast(message)
  }

  return { isOn, refresh, toggle }
}
