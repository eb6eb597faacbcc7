import { onScopeDispose, reactive, ref } from 'vue'
import { api } from '@/api'
import type { User } from '@/api/records/user'
import {
  failureText,
  isMobileNumber,
  refusalTextIn,
  prepareNavigationAfterLogin,
} from '@/composables/account-flow'
import { withoutCountryCode } from '@/composables/clean-number'
import { readOrLoadLogin } from '@/composables/new-password'
import { showToast } from '@/platform/dialogs'
import { emitAppEvent } from '@/platform/events'
import { onUnload } from '@/platform/page-hooks'
import { removeStorage } from '@/platform/storage'
import { showAlert } from '@/shell/dialogs'
import { skipNextLoginRedirect } from '@/shell/login-gates'
import { storeLogin } from '@/shell/session'

/** Cached content of the home tab. It is deleted after a login, since it may have been loaded for another user. */
const feedKeys = ['banners', 'inspiration', 'articles']

export function useLogin() {
  const form = reactive({ username: '', password: '', isSlideCheckPassed: false, agreed: false })
  const busy = ref(false)
  let isPageClosed = false
  onScopeDispose(() => (isPageClosed = true))
  onUnload(skipNextLoginRedirect)

  function findFormProblem() {
    if (!form.username || !form.password) return '请填写用户名和密码'
    if (!form.isSlideCheckPassed) return '请完成滑动验证'
    if (!form.agreed) return '请阅读并同意用户隐私协议'
  }

  /** Users may paste their phone number from the contacts, which add spaces and the country code. */
  function accountName() {
    const phoneNumber = withoutCountryCode(form.username)
    return isMobileNumber(phoneNumber) ? phoneNumber : form.username
  }

  async function requestLogin() {
    try {
      const reply = await api.login({ username: accountName(), password: form.password })
      return { ...(await readOrLoadLogin(reply)), problem: refusalTextIn(reply, '登录失败') }
    } catch (error) {
      return { problem: failureText(error, '登录失败，请稍后重试') }
    }
  }

  function saveLogin(token: string, user?: Partial<User>) {
    try {
      storeLogin(token, user)
    } catch {
      return '存储空间不足，请清理后重试'
    }
  }

  async function submit() {
    if (busy.value) return
    const formProblem = findFormProblem()
    if (formProblem) return void showAlert(formProblem)

    busy.value = true
    const { token, user, problem } = await requestLogin()
    if (isPageClosed) return
    const failure = token ? saveLogin(token, user) : problem
    if (failure) {
      busy.value = false
      return void showAlert(failure)
    }
    feedKeys.forEach(removeStorage)
    showToast({ title: '登录成功', icon: 'success' })
    emitAppEvent('loginSuccess')
    setTimeout(prepareNavigationAfterLogin(user, '/pages/index/index'), 500)
  }

  return { form, busy, submit }
}
