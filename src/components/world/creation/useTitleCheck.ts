import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { IsWanted } from '@/api/quote'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { failureReason } from './request'

const tooManyRequests = 429
export const maxTitleLength = 20

/** Asks the service whether a title is allowed. If it is not, the message begins with `refusedText`. */
export function useTitleCheck(worldview_id: Id, refusedText: string) {
  const checking = ref(false)

  /** Returns the message for the user, or an empty text if the title is allowed. */
  function objectionIn(reply: ApiReply) {
    if (Number(reply?.code) === tooManyRequests) return replyText(reply, '操作太频繁，请稍后再试')
    if (!hasSuccessCode(reply)) return failureReason(reply, '检测失败', '网络错误，请稍后重试')
    const { compliant, reason } = replyData(reply)
    return compliant ? '' : `${refusedText}：${reason || '请修改后重试'}`
  }

  /** Resolves with true if the title is allowed. Otherwise the user is told why not. */
  async function check(title: string, isWanted: IsWanted) {
    if (checking.value) return false
    checking.value = true
    const reply = await outcomeOf(api.checkTitlePen({ title, worldview_id }))
    checking.value = false
    if (!isWanted()) return false
    const objection = objectionIn(reply)
    // The user needs no message if the login has expired: the login page has opened and says so.
    if (objection && hasLoginToken()) void showAlert(objection)
    return !objection
  }

  return { checking, check }
}
