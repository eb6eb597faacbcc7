import { ref } from 'vue'
import { showConfirm } from '@/shell/dialogs'

/** A run that costs words: it asks first, and there is one at a time however often its button is tapped. */
export function usePaidRun() {
  const running = ref(false)
  let asking = false

  async function start(question: { title: string; text: string }, run: () => Promise<unknown>) {
    if (asking || running.value) return
    asking = true
    const agreed = await showConfirm(question.text, { title: question.title, confirmText: '确认' })
    asking = false
    if (!agreed) return
    running.value = true
    try {
      await run()
    } finally {
      running.value = false
    }
  }

  return { running, start }
}
