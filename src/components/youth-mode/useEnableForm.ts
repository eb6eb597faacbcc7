import { reactive, ref } from 'vue'
import { isSuccess } from '@/api/replies'
import { isMobileNumber } from '@/composables/account-flow'
import { navigateTo } from '@/platform/pages'
import { minorMode } from '@/shell/youth-mode/youth-mode'
import { minorModeState as state } from '@/shell/youth-mode/state'
import { guardianFailureText } from './guardian-failure-text'

const readingTimeMs = 900

export function openLogin() {
  state.showPrompt = false
  void navigateTo('/pages/login/login')
}

/** The form in which a guardian turns youth mode on and sets its password. */
export function useEnableForm(onDone: () => void) {
  const form = reactive({ password: '', repeatedPassword: '', phone: '' })
  const problem = ref('')
  const busy = ref(false)

  function findFormProblem() {
    const minLength = state.pwdMinLength || 6
    if (!form.password) return '请输入密码'
    if (form.password.length < minLength) return `密码至少 ${minLength} 位`
    if (form.password !== form.repeatedPassword) return '两次输入的密码不一致'
    if (form.phone && !isMobileNumber(form.phone)) return '监护人手机号格式不正确'
    return ''
  }

  async function submit() {
    if (busy.value) return
    problem.value = findFormProblem()
    if (problem.value) return
    busy.value = true
    const result = await minorMode.enable(form.password, form.repeatedPassword, form.phone)
    busy.value = false
    if (isSuccess(result) || state.on) {
      minorMode.toast(isSuccess(result) ? '未成年人模式已开启' : '未成年人模式之前已开启，密码不变')
      Object.assign(form, { password: '', repeatedPassword: '', phone: '' })
      return onDone()
    }
    const needsLogin = Number(result.code) === 401 || Boolean(result.needLogin)
    const fallback = needsLogin ? '开启未成年人模式需要先登录账号' : '开启失败，请重试'
    problem.value = guardianFailureText(result, fallback)
    if (needsLogin) setTimeout(openLogin, readingTimeMs)
  }

  return { form, problem, busy, submit }
}
