import { reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { backToLogin, failureText, isMobileNumber, refusalText } from '@/composables/account-flow'
import { passwordSender } from '@/composables/new-password'
import { showToast } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { alertSmsResult } from '@/shell/dialogs'

export const stepOf = { phone: 1, code: 2, password: 3 }

export function useReset() {
  const step = ref(stepOf.phone)
  const busy = ref(false)
  const form = reactive({ phone: '', code: '', newPassword: '', confirmPassword: '' })
  const sendPassword = passwordSender()
  let done = false

  async function whileBusy(work: () => Promise<void>) {
    busy.value = true
    await work().finally(() => (busy.value = false))
  }

  /** Says why it failed, in the service's words when it has any. */
  async function succeeds(call: Promise<ApiReply>, refused: string, failed: string) {
    try {
      const reply = await call
      if (isSuccess(reply)) return true
      showToast(refusalText(reply, refused))
    } catch (error) {
      showToast(failureText(error, failed))
    }
    return false
  }

  async function sendCode() {
    if (!form.phone) return showToast('请输入手机号')
    if (!isMobileNumber(form.phone)) return showToast('请输入正确的手机号')
    await whileBusy(async () => {
      const result = await outcomeOf(api.sendResetCode({ phone: form.phone }))
      if (alertSmsResult(result)) step.value = stepOf.code
    })
  }

  async function verifyCode() {
    if (!form.code) return showToast('请输入验证码')
    await whileBusy(async () => {
      const { phone, code } = form
      const verified = succeeds(api.verifyResetCode({ phone, code }), '验证码错误', '验证失败，请稍后重试')
      if (await verified) step.value = stepOf.password
    })
  }

  async function resetPassword() {
    if (!form.newPassword) return showToast('请输入新密码')
    if (form.newPassword.length < 6) return showToast('密码长度不能少于6位')
    if (form.newPassword !== form.confirmPassword) return showToast('两次输入的密码不一致')
    const here = topPage()
    await whileBusy(async () => {
      const { phone, code, newPassword: new_password } = form
      const failed = '重置失败，请稍后重试'
      const request = api.resetPassword({ phone, code, new_password })
      done = await succeeds(sendPassword(phone, new_password, request), failed, failed)
      if (!done) return
      showToast({ title: '密码重置成功', icon: 'success' })
      setTimeout(() => topPage() === here && backToLogin(), 1500)
    })
  }

  const submit = () => {
    if (!busy.value && !done) return [sendCode, verifyCode, resetPassword][step.value - 1]!()
  }

  return { step, busy, form, submit }
}
