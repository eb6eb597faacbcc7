import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import type { World } from '@/api/records/world'
import { isRefused, readableReason, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'

/** Whether the reader likes and keeps the world. Nothing changes before the service has answered. */
export function useReactions(worldId: number, world: () => World) {
  const like = useToggle('点赞', api.toggleWorldviewLike, ({ is_liked, like_count = 0 }) => ({
    is_liked: Boolean(is_liked),
    like_count,
  }))
  const favorite = useToggle('收藏', api.toggleWorldviewFavorite, ({ is_favorite, favorite_count = 0 }) => ({
    is_favorite: Boolean(is_favorite),
    favorite_count,
  }))

  function useToggle(
    action: string,
    send: (values: object) => Promise<ApiReply>,
    read: (data: Partial<World>) => Partial<World>,
  ) {
    const sending = ref(false)
    async function toggle() {
      if (!hasLoginToken()) return void confirmLogin(action)
      sending.value = true
      try {
        const reply = await send({ worldview_id: worldId })
        if (!reply || isRefused(reply)) return void showAlert(replyText(reply, '操作失败'))
        Object.assign(world(), read(reply.data ?? reply))
      } catch (error) {
        // Without a login the login page says why.
        if (hasLoginToken()) void showAlert(readableReason(error) || '操作失败')
      } finally {
        sending.value = false
      }
    }
    return reactive({ sending, toggle })
  }

  return { like, favorite }
}
