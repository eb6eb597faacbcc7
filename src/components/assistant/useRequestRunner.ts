import { ref } from 'vue'
import { assistantRefusalKeywords } from '@/api/failure-keywords'
import { useStillWanted } from '@/composables/useStillWanted'
import { ensureLogin } from '@/shell/ensure-login'
import { promptPurchase, requiredPurchase } from '@/shell/purchase-prompts'

/**
 * Runs one request at a time, and ignores others until it has ended. If it fails, `message` contains the reason. If
 * credits or a membership are missing, a dialog also offers to buy them.
 */
export function useRequestRunner() {
  const isPageOpen = useStillWanted()
  const busy = ref(false)
  const progressText = ref('')
  const message = ref('')

  async function run(sendRequest: () => Promise<unknown>, text = '请稍候…') {
    if (busy.value) return
    busy.value = true
    progressText.value = text
    message.value = ''
    try {
      await sendRequest()
    } catch (failure: any) {
      message.value = failure?.message || '操作失败，请稍后重试。'
      // If the login has expired, the login page has opened and says why. The message is removed, because the user
      // would otherwise still see it after the login.
      if (failure?.code === 401 && !(await ensureLogin())) message.value = ''
    }
    busy.value = false
    const purchase = requiredPurchase(message.value, assistantRefusalKeywords)
    if (purchase && isPageOpen()) promptPurchase(purchase, message.value)
  }

  return { busy, progressText, message, run }
}

export type RequestRunner = ReturnType<typeof useRequestRunner>
