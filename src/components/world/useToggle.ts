import { reactive, ref } from 'vue'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { isRefused, readableReason, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'

interface Toggled {
  /** As the question of a login names it. */
  action: string
  send: () => Promise<ApiReply>
  take: (data: Record<string, any>) => void
  failedText?: string
  /** Why it has failed, if that says anything to a reader. */
  reasonOf?: (failure: ApiError) => string
}

/** Whether a reader likes or keeps something. Nothing changes before the service has answered. */
export function useToggle({
  action,
  send,
  take,
  failedText = '操作失败',
  reasonOf = readableReason,
}: Toggled) {
  const sending = ref(false)

  async function toggle() {
    if (!hasLoginToken()) return void confirmLogin(action)
    sending.value = true
    try {
      const reply = await send()
      if (!reply || isRefused(reply)) return void showAlert(replyText(reply, failedText))
      take(reply.data ?? reply)
    } catch (failure) {
      // Without a login the login page says why.
      if (hasLoginToken()) void showAlert(reasonOf(failure as ApiError) || failedText)
    } finally {
      sending.value = false
    }
  }

  return reactive({ sending, toggle })
}
