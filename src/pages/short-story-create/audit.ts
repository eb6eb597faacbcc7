import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { isExplicitlyFalse, recordOrEmpty } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'

const refusalCodes = ['rejected', 'violation']

/**
 * Has the service check typed texts for forbidden content. If they are refused, tells the user why and resolves with
 * false. If the service does not reply, the user may go on.
 */
export async function auditBeforeContinue(fieldValues: unknown[]): Promise<boolean> {
  const texts = fieldValues.filter((text): text is string => typeof text === 'string' && text.trim() !== '')
  if (!texts.length) return true
  const reply = await outcomeOf(api.auditTexts({ texts }))
  // The login has expired, and the login page is already open.
  if (reply?.response?.status === 401) return false
  const code = String(reply?.code)
  const { pass, rejected, violation, detail, message } = recordOrEmpty(reply?.data)
  if (!isExplicitlyFalse(pass) && !rejected && !violation && !refusalCodes.includes(code)) return true
  await showAlert(
    violation || code === 'violation'
      ? `检测到不合规内容，请修改后再继续：\n\n${detail || message || ''}`
      : '触发风控敏感无法通过审核，请输入合规内容',
  )
  return false
}
