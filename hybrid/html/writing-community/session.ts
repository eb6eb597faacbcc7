import { reactive } from 'vue'
import { showToast } from '@/platform/dialogs'

/** Who is signed in, as the app has said it. */
export const session = reactive({
  /** Of the service. */
  origin: '',
  /** Empty when nobody is. */
  token: '',
  userId: 0,
})

export const loginRequiredText = '请先登录后再操作'

/** For what nobody may do without a login: false, and the user reads why. */
export function requireLogin(tell: (text: string) => unknown = showToast): boolean {
  if (!session.token) tell(loginRequiredText)
  return Boolean(session.token)
}
