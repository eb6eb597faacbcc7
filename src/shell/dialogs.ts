import { containsAny, resultTransportKeywords } from '@/api/failure-keywords'
import { showModal, showToast } from '@/platform/dialogs'

const accent = '#FF6B35'

interface AlertOptions {
  title?: string
  confirmText?: string
  closesOnOutsideTap?: boolean
}
interface ConfirmOptions extends AlertOptions {
  cancelText?: string
  confirmColor?: string
  /** False where "no" does something too, which a slip must not. */
  closesOnOutsideTap?: boolean
  isWanted?: () => boolean
}
interface ResultOptions extends AlertOptions {
  successText?: string
  fallback?: string
}

/** Resolves once it is closed; never rejects. */
export async function showAlert(text: unknown, options: AlertOptions = {}): Promise<true> {
  const { title = '提示', confirmText = '我知道了', closesOnOutsideTap = false } = options
  try {
    await showModal({
      title,
      content: String(text ?? ''),
      showCancel: false,
      confirmText,
      confirmColor: accent,
      closesOnOutsideTap,
    })
  } catch {
    // Nothing to read is as good as read.
  }
  return true
}

/** True when the user confirms; never rejects. */
export async function showConfirm(text: unknown, options: ConfirmOptions = {}): Promise<boolean> {
  const { title = '提示', confirmText = '确定', cancelText = '取消', confirmColor = accent } = options
  const { closesOnOutsideTap = true, isWanted } = options
  const content = String(text ?? '')
  const modal = { title, content, confirmText, cancelText, confirmColor, closesOnOutsideTap, isWanted }
  try {
    return (await showModal(modal)).confirm
  } catch {
    return false
  }
}

type Loose = Record<string, any>
const record = (value: unknown): Loose => (value !== null && typeof value === 'object' ? value : {})
const isTransportError = (message: string) =>
  containsAny(message.toLowerCase(), resultTransportKeywords) || /^http\s*\d/i.test(message)

function readResult(result: unknown) {
  const reply = record(result)
  const levels = [reply, record(reply.data), record(record(reply.response).data)]
  const code = levels.map((level) => level.code).find((value) => value !== undefined && value !== null)
  const message =
    [...levels.map((level) => level.msg), ...levels.map((level) => level.message)]
      .filter((text) => typeof text === 'string')
      .map((text) => text.trim())
      .find(Boolean) ?? ''
  return {
    succeeded: Number(code ?? record(reply.response).status) === 200,
    message: isTransportError(message) ? '' : message,
  }
}

/** Tells the user how a call ended: its reply, or the error it rejected with. Answers before the alert is closed. */
export function alertResult(result: unknown, options: ResultOptions = {}): boolean {
  const { successText = '操作成功', fallback = '操作失败，请稍后重试', ...alert } = options
  const { succeeded, message } = readResult(result)
  void showAlert(succeeded ? successText : message || fallback, alert)
  return succeeded
}

export const alertSmsResult = (result: unknown, options: ResultOptions = {}) =>
  alertResult(result, {
    successText: '验证码已发送到您的手机，请注意查收',
    fallback: '发送失败，请稍后重试',
    ...options,
  })

const noticeIcons = { success: 'success', error: 'error', info: 'none' } as const
export type NoticeKind = keyof typeof noticeIcons
const quickToRead = 16

/** How something on a page went: two seconds for a few words, for more of them the time that they take to read. */
export const showNotice = (title: string, kind: NoticeKind = 'success') =>
  showToast({ title, icon: noticeIcons[kind], duration: title.length > quickToRead ? undefined : 2000 })
