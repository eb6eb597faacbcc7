import { reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { backToLogin, failureText, isMobileNumber, refusalTextIn } from '@/composables/account-flow'
import { passwordOutcomeChecker } from '@/composables/new-password'
import { showToast } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { alertSmsResult } from '@/shell/dialogs'

export const stepNumbers = { phone: 1, code: 2, password: 3 }

/**
 * Resets a forgotten password in three steps: the user enters the phone number, the code from the text message, and a
 * new password.
 */
export function useReset() {
  const step = ref(stepNumbers.phone)
  const busy = ref(false)
  const form = reactive({ phone: '', code: '', newPassword: '', confirmPassword: '' })
  const checkPasswordRequest = passwordOutcomeChecker()
  let isReset = false

  async function whileBusy(work: () => Promise<void>) {
    busy.value = true
    await work().finally(() => (busy.value = false))
  }

  /**
   * Returns whether a request has succeeded. If not, shows the reason that the service gives. Without a reason it
   * shows `refusedText` after a refusal, and `failedText` after an error.
   */
  async function succeedsOrToasts(request: Promise<ApiReply>, refusedText: string, failedText: string) {
    try {
      const reply = await request
      if (isSuccess(reply)) return true
      showToast(refusalTextIn(reply, refusedText))
    } catch (error) {
      showToast(failureText(error, failedText))
    }
    return false
  }

  async function sendCode() {
    if (!form.phone) return showToast('请输入手机号')
    if (!isMobileNumber(form.phone)) return showToast('请输入正确的手机号')
    await whileBusy(async () => {
      const result = await outcomeOf(api.sendResetCode({ phone: form.phone }))
      if (alertSmsResult(result)) step.value = stepNumbers.code
    })
  }

  async function verifyCode() {
    if (!form.code) return showToast('请输入验证码')
    await whileBusy(async () => {
      const { phone, code } = form
      const verified = succeedsOrToasts(
        api.verifyResetCode({ phone, code }),
        '验证码错误',
        '验证失败，请稍后重试',
      )
      if (await verified) step.value = stepNumbers.password
    })
  }

  async function resetPassword() {
    if (!form.newPassword) return showToast('请输入新密码')
    if (form.newPassword.length < 6) return showToast('密码长度不能少于6位')
    if (form.newPassword !== form.confirmPassword) return showToast('两次输入的密码不一致')
    const startPage = topPage()
    await whileBusy(async () => {
      const { phone, code, newPassword: new_password } = form
      const failedText = '重置失败，请稍后重试'
      const request = api.resetPassword({ phone, code, new_password })
      isReset = await succeedsOrToasts(
        checkPasswordRequest(phone, new_password, request),
        failedText,
        failedText,
      )
      if (!isReset) return
      showToast({ title: '密码重置成功', icon: 'success' })
      setTimeout(() => topPage() === startPage && backToLogin(), 1500)
    })
  }

  const submit = () => {
    if (!busy.value && !isReset) return [sendCode, verifyCode, resetPassword][step.value - 1]!()
  }

  return { step, busy, form, submit }
}
