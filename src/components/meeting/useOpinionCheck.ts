import { ref } from 'vue'
import { api } from '@/api'
import { containsAny, networkText, generationNetworkKeywords } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { replyData, isHttpStatusText, listOrEmpty, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { longestOpinion } from './useMeeting'

const pause = 5000
const tooOften = 429
const tooOftenText = '操作太频繁，请稍后再试'

interface CheckTexts {
  /** Stands before the reason why a text may not be used. */
  refused: string
  /** Stands in the place of that reason. */
  defaultReason: string
  /** Told where no answer came; left out, whatever is known about it. */
  failed?: string
}
const ofOpinions: CheckTexts = { refused: '意见不合规', defaultReason: '请修改后重试' }

function failureText({ code, msg, message }: any, failed?: string) {
  if (Number(code) === tooOften) return msg || tooOftenText
  if (failed) return failed
  const text = String(message || msg || '')
  if (containsAny(text.toLowerCase(), generationNetworkKeywords)) return networkText
  return (!isHttpStatusText(text) && text) || '网络错误，请稍后重试'
}

/** What the service has against a text; empty when there is nothing. */
function objectionIn(reply: ApiReply, { refused, defaultReason }: CheckTexts) {
  const code = Number(reply?.code)
  if (code !== 200) return replyText(reply, code === tooOften ? tooOftenText : '检测失败')
  const [result] = listOrEmpty(replyData(reply).results)
  if (!result) return '检测失败，请稍后重试'
  return (result.is_compliant ?? true) ? '' : `${refused}：${result.reason || defaultReason}`
}

/**
 * What the characters are to hear, such as an opinion, is checked before. Whoever wrote it reads what stands against it.
 */
export function useOpinionCheck(texts = ofOpinions) {
  const checking = ref(false)
  let passedAt = 0

  async function findObjection(opinion: string) {
    if (opinion.length > longestOpinion) return '意见不能超过200字'
    if (!opinion) return ''
    if (Date.now() - passedAt < pause) return tooOftenText
    checking.value = true
    const objection = await api.contentModeration({ texts: [opinion] }).then(
      (reply) => objectionIn(reply, texts),
      (failure) => failureText(failure, texts.failed),
    )
    checking.value = false
    if (!objection) passedAt = Date.now()
    return objection
  }

  async function check(opinion: string) {
    const objection = await findObjection(opinion)
    // That a login has ended is said by the login page.
    if (objection && hasLoginToken()) void showAlert(objection)
    return !objection
  }

  return { checking, check }
}
