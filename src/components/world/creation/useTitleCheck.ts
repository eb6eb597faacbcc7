import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import type { StillWanted } from '@/api/quote'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, replyText } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { reasonIn } from './request'

const tooOften = 429
export const maxTitleLength = 20

/** Whether something in a world may have a title. `refusedText` stands before the reason why not. */
export function useTitleCheck(worldview_id: Id, refusedText: string) {
  const checking = ref(false)

  /** Empty when nothing stands against it. */
  function objectionIn(reply: ApiReply) {
    if (Number(reply?.code) === tooOften) return replyText(reply, '操作太频繁，请稍后再试')
    if (!hasSuccessCode(reply)) return reasonIn(reply, '检测失败', '网络错误，请稍后重试')
    const { compliant, reason } = replyData(reply)
    return compliant ? '' : `${refusedText}：${reason || '请修改后重试'}`
  }

  /** Tells what stands against the title; true when nothing does. */
  async function check(title: string, isWanted: StillWanted) {
    if (checking.value) return false
    checking.value = true
    const reply = await outcomeOf(api.checkTitlePen({ title, worldview_id }))
    checking.value = false
    if (!isWanted()) return false
    const objection = objectionIn(reply)
    // That a login has ended is said by the login page.
    if (objection && hasLoginToken()) void showAlert(objection)
    return !objection
  }

  return { checking, check }
}
