import { onScopeDispose, reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { NewUserReward } from '@/api/records/invite'
import type { Login } from '@/api/records/user'
import { isSuccess, replyText } from '@/api/replies'
import {
  failureText,
  hasPageToReturnTo,
  isMobileNumber,
  prepareNavigationAfterLogin,
} from '@/composables/account-flow'
import { readOrLoadLogin, passwordOutcomeChecker } from '@/composables/new-password'
import { useCountdown } from '@/composables/useCountdown'
import { showModal, showToast } from '@/platform/dialogs'
import { emitAppEvent } from '@/platform/events'
import { alertSmsResult, showAlert } from '@/shell/dialogs'
import { storeLogin } from '@/shell/session'
import { unreadPoller } from '@/shell/unread-poller'
import { welcomeText } from './reward'

export function useRegister(inviteCode = '') {
  const form = reactive({
    phone: '',
    password: '',
    code: '',
    inviteCode,
    agreed: false,
    isSlideCheckPassed: false,
  })
  const reward = ref<NewUserReward>()
  const busy = ref(false)
  const { secondsLeft: resendSeconds, start: countDown } = useCountdown()
  const checkPasswordRequest = passwordOutcomeChecker()
  let isRegistered = false
  let isPageClosed = false
  onScopeDispose(() => (isPageClosed = true))

  async function loadReward() {
    try {
      const reply = await api.getNewUserReward()
      if (isSuccess(reply)) reward.value = reply.data
    } catch {
      // If the reward fails to load, the page just does not show it. Users can register all the same.
    }
  }

  async function sendCode() {
    if (!form.phone) return showToast('请先输入手机号')
    if (!isMobileNumber(form.phone)) return showToast('手机号格式不正确')
    if (resendSeconds.value) return
    const result = await outcomeOf(api.sendSmsCode({ phone: form.phone, type: 'register' }))
    if (alertSmsResult(result)) countDown(60)
  }

  function findFormProblem() {
    if (!form.phone || !form.password || !form.code) return '请填写完整信息'
    if (!isMobileNumber(form.phone)) return '手机号格式不正确'
    if (!form.agreed) return '请阅读并同意用户隐私协议'
    if (!form.isSlideCheckPassed) return '请完成滑动验证'
  }

  async function submit() {
    if (busy.value || isRegistered) return
    const formProblem = findFormProblem()
    if (formProblem) return showToast(formProblem)

    busy.value = true
    try {
      const { phone, password, code: sms_code, inviteCode: invite_code } = form
      const request = api.register({ phone, password, sms_code, invite_code })
      const reply = await checkPasswordRequest(phone, password, request)
      const login = isSuccess(reply) && (await readOrLoadLogin(reply))
      if (isPageClosed) return
      if (login) finishRegistration(login)
      else if (isSuccess(reply)) showFailure('注册失败，请重试')
      else showFailure(replyText(reply, '注册失败，请检查填写信息后重试'))
    } catch (error) {
      if (!isPageClosed)
        showFailure(failureText(error, '注册失败，请重试', '网络中断，请重试。若多次失败请联系客服。'))
    } finally {
      busy.value = false
    }
  }

  function finishRegistration({ token, user }: Login) {
    isRegistered = true
    try {
      storeLogin(token, user)
    } catch {
      return void showAlert('注册成功，但存储空间不足，请清理后登录')
    }
    unreadPoller.refresh()
    // The user returns to a page that was opened as a guest, such as a chat. It can load its content now.
    if (hasPageToReturnTo()) emitAppEvent('loginSuccess')
    showToast({ title: welcomeText(reward.value), icon: 'success', duration: 2000 })
    setTimeout(prepareNavigationAfterLogin(user, '/pages/novels/novels'), 1500)
  }

  const showFailure = (content: string) =>
    void showModal({ title: '注册失败', content, showCancel: false, confirmText: '知道了' })

  return { form, reward, busy, resendSeconds, loadReward, sendCode, submit }
}
