import { ref } from 'vue'
import { cancelledText } from '@/api/failure-keywords'
import type { NewWork } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { createdIdIn } from '@/composables/send-once'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { createWorkSender } from './create-work-sender'

/**
 * Creates the work at the end of a wizard. If the service refuses the work, its message is shown to the user. If
 * there is no such reply, for example because the phone is offline, `failureTextOf` returns the message.
 */
export function useNewWork(
  failureTextOf: (failure: any) => string,
  showMessage: (problem: string) => unknown = showToast,
) {
  const creating = ref(false)
  const createdId = ref<Id | null>(null)
  const createWork = createWorkSender()

  /** Resolves with true if the work was created and its id is known. */
  async function create(work: NewWork) {
    if (creating.value) return false
    creating.value = true
    try {
      const reply = await createWork(work)
      createdId.value = createdIdIn(reply)
      if (!isSuccess(reply)) showMessage(replyText(reply, '创建失败'))
      else if (createdId.value === null) showMessage('创建成功但获取ID失败')
    } catch (failure) {
      const isDeclined = (failure as Error).message === cancelledText
      if (hasLoginToken() && !isDeclined) showMessage(failureTextOf(failure))
    } finally {
      creating.value = false
    }
    return createdId.value !== null
  }

  return { creating, createdId, create }
}
