import { ref } from 'vue'
import { checkLogin } from '@/shell/check-login'

/** One piece of work at a time; what is started meanwhile is ignored. A failure becomes the message. */
export function useBusyWork() {
  const busy = ref(false)
  const progress = ref('')
  const message = ref('')

  async function run(work: () => Promise<unknown>, text = '请稍候…') {
    if (busy.value) return
    busy.value = true
    progress.value = text
    message.value = ''
    try {
      await work()
    } catch (failure: any) {
      message.value = failure?.message || '操作失败，请稍后重试。'
      // The login page says it, and nothing is wrong once its author comes back.
      if (failure?.code === 401 && !(await checkLogin())) message.value = ''
    }
    busy.value = false
  }

  return { busy, progress, message, run }
}

export type BusyWork = ReturnType<typeof useBusyWork>
