import { reactive } from 'vue'
import { showToast } from '@/platform/dialogs'

/** The login of the current user, as it was passed to `startWritingCommunity`. */
export const session = reactive({
  /** The web origin of the service. */
  origin: '',
  /** Empty for guests. */
  token: '',
  userId: 0,
})

export const loginRequiredText = '请先登录后再操作'

export function requireLogin(showMessage: (text: string) => unknown = showToast): boolean {
  if (!session.token) showMessage(loginRequiredText)
  return Boolean(session.token)
}
