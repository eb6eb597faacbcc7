import { onScopeDispose, reactive, ref } from 'vue'
import { api } from '@/api'
import type { User } from '@/api/records/user'
import { failureText, refusalText, navigationAfterLogin } from '@/composables/account-flow'
import { loginIn } from '@/composables/new-password'
import { showToast } from '@/platform/dialogs'
import { emitAppEvent } from '@/platform/events'
import { onUnload } from '@/platform/page-hooks'
import { removeStorage } from '@/platform/storage'
import { showAlert } from '@/shell/dialogs'
import { skipNextLoginRedirect } from '@/shell/login-gates'
import { storeLogin } from '@/shell/session'

/** What the home tab keeps was fetched for somebody else. */
const feedKeys = ['banners', 'inspiration', 'articles']

export function useLogin() {
  const form = reactive({ username: '', password: '', verified: false, agreed: false })
  const busy = ref(false)
  let left = false
  onScopeDispose(() => (left = true))
  onUnload(skipNextLoginRedirect)

  function missing() {
    if (!form.username || !form.password) return '请填写用户名和密码'
    if (!form.verified) return '请完成滑动验证'
    if (!form.agreed) return '请阅读并同意用户隐私协议'
  }

  async function request() {
    try {
      const reply = await api.login({ username: form.username, password: form.password })
      return { ...(await loginIn(reply)), problem: refusalText(reply, '登录失败') }
    } catch (error) {
      return { problem: failureText(error, '登录失败，请稍后重试') }
    }
  }

  function keep(token: string, user?: Partial<User>) {
    try {
      storeLogin(token, user)
    } catch {
      return '存储空间不足，请清理后重试'
    }
  }

  async function submit() {
    if (busy.value) return
    const gap = missing()
    if (gap) return void showAlert(gap)

    busy.value = true
    const { token, user, problem } = await request()
    if (left) return
    const failure = token ? keep(token, user) : problem
    if (failure) {
      busy.value = false
      return void showAlert(failure)
    }
    feedKeys.forEach(removeStorage)
    showToast({ title: '登录成功', icon: 'success' })
    emitAppEvent('loginSuccess')
    setTimeout(navigationAfterLogin(user, '/pages/index/index'), 500)
  }

  return { form, busy, submit }
}
