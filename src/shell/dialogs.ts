import { containsAny, alertResultTechnicalKeywords } from '@/api/failure-keywords'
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
  /**
   * Whether a tap beside the dialog cancels it. True by default. Set this to false if the cancel button does more
   * than close the dialog, so that a stray tap cannot trigger that.
   */
  closesOnOutsideTap?: boolean
  isWanted?: () => boolean
}
interface ResultOptions extends AlertOptions {
  successText?: string
  failedText?: string
}

/** Shows a dialog with a single button. Resolves when the user has closed it, and never rejects. */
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
    // A dialog that cannot be shown counts as closed.
  }
  return true
}

/** Asks the user a question. Returns true if the user confirms, and never rejects. */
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
const objectOrEmpty = (value: unknown): Loose => (value !== null && typeof value === 'object' ? value : {})
const isTransportError = (message: string) =>
  containsAny(message.toLowerCase(), alertResultTechnicalKeywords) || /^http\s*\d/i.test(message)

function readResult(result: unknown) {
  const reply = objectOrEmpty(result)
  const levels = [reply, objectOrEmpty(reply.data), objectOrEmpty(objectOrEmpty(reply.response).data)]
  const code = levels.map((level) => level.code).find((value) => value !== undefined && value !== null)
  const message =
    [...levels.map((level) => level.msg), ...levels.map((level) => level.message)]
      .filter((text) => typeof text === 'string')
      .map((text) => text.trim())
      .find(Boolean) ?? ''
  return {
    succeeded: Number(code ?? objectOrEmpty(reply.response).status) === 200,
    message: isTransportError(message) ? '' : message,
  }
}

/**
 * Shows an alert that tells the user how a call ended. `result` is the reply, or the error with which the call was
 * rejected. Returns whether the call succeeded, without waiting for the user to close the alert.
 */
export function alertResult(result: unknown, options: ResultOptions = {}): boolean {
  const { successText = '操作成功', failedText = '操作失败，请稍后重试', ...alert } = options
  const { succeeded, message } = readResult(result)
  void showAlert(succeeded ? successText : message || failedText, alert)
  return succeeded
}

export const alertSmsResult = (result: unknown, options: ResultOptions = {}) =>
  alertResult(result, {
    successText: '验证码已发送到您的手机，请注意查收',
    failedText: '发送失败，请稍后重试',
    ...options,
  })

const noticeIcons = { success: 'success', error: 'error', info: 'none' } as const
export type NoticeKind = keyof typeof noticeIcons
const maxShortLength = 16

/**
 * Shows a toast about something that happened on a page. Short texts stay for two seconds, longer ones for as long as
 * it takes to read them.
 */
export const showNotice = (title: string, kind: NoticeKind = 'success') =>
  showToast({ title, icon: noticeIcons[kind], duration: title.length > maxShortLength ? undefined : 2000 })
