import { ref } from 'vue'
import type { NewWork } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { createdIdIn } from '@/composables/send-once'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { createOnce } from './create-once'

/**
 * The end of a wizard: its work is created, or the author reads why not. `failedText` is what is said of a call that
 * was not answered.
 */
export function useNewWork(
  failedText: (failure: any) => string,
  say: (problem: string) => unknown = showToast,
) {
  const creating = ref(false)
  const createdId = ref<Id | null>(null)
  const createNovel = createOnce()

  /** Resolves with whether there is a new work. */
  async function create(work: NewWork) {
    if (creating.value) return false
    creating.value = true
    try {
      const reply = await createNovel(work)
      createdId.value = createdIdIn(reply)
      if (!isSuccess(reply)) say(replyText(reply, '创建失败'))
      else if (createdId.value === null) say('创建成功但获取ID失败')
    } catch (failure) {
      if (hasLoginToken()) say(failedText(failure))
    } finally {
      creating.value = false
    }
    return createdId.value !== null
  }

  return { creating, createdId, create }
}
