import { ref } from 'vue'
import { api } from '@/api'
import { containsAny, networkText, generationNetworkKeywords } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { replyData, isHttpStatusText, listOrEmpty, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { maxOpinionLength } from './useMeeting'

const minIntervalMs = 5000
const tooOftenCode = 429
const tooOftenText = '操作太频繁，请稍后再试'

interface CheckTexts {
  /** Shown before the reason for which the service refuses a text. */
  refusalPrefix: string
  defaultReason: string
  /** Shown if the check itself has failed. By default the message depends on the error. */
  failedText?: string
}
const opinionTexts: CheckTexts = { refusalPrefix: '意见不合规', defaultReason: '请修改后重试' }

function failureText({ code, msg, message }: any, failedText?: string) {
  if (Number(code) === tooOftenCode) return msg || tooOftenText
  if (failedText) return failedText
  const text = String(message || msg || '')
  if (containsAny(text.toLowerCase(), generationNetworkKeywords)) return networkText
  return (!isHttpStatusText(text) && text) || '网络错误，请稍后重试'
}

/**
 * Returns the message for the user if the text was refused or the check has failed. Empty if the text may be used.
 */
function objectionFrom(reply: ApiReply, { refusalPrefix, defaultReason }: CheckTexts) {
  const code = Number(reply?.code)
  if (code !== 200) return replyText(reply, code === tooOftenCode ? tooOftenText : '检测失败')
  const [result] = listOrEmpty(replyData(reply).results)
  if (!result) return '检测失败，请稍后重试'
  return (result.is_compliant ?? true) ? '' : `${refusalPrefix}：${result.reason || defaultReason}`
}

/**
 * Lets the service check a text of the user before AI gets it, such as an opinion on the characters' discussion. If
 * the text contains forbidden content, an alert tells the user why it was refused.
 */
export function useTextCheck(texts = opinionTexts) {
  const checking = ref(false)
  let passedAt = 0

  async function findObjection(text: string) {
    if (text.length > maxOpinionLength) return '意见不能超过200字'
    if (!text) return ''
    if (Date.now() - passedAt < minIntervalMs) return tooOftenText
    checking.value = true
    const objection = await api.contentModeration({ texts: [text] }).then(
      (reply) => objectionFrom(reply, texts),
      (failure) => failureText(failure, texts.failedText),
    )
    checking.value = false
    if (!objection) passedAt = Date.now()
    return objection
  }

  async function moderateText(text: string) {
    const objection = await findObjection(text)
    // The user needs no message if the login has expired: the login page has opened and says so.
    if (objection && hasLoginToken()) void showAlert(objection)
    return !objection
  }

  return { checking, moderateText }
}
