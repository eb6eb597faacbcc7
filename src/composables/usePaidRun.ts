import { ref } from 'vue'
import type { StillWanted } from '@/api/quote'
import { showConfirm } from '@/shell/dialogs'
import type { PaidOrder } from './paid-order'

export interface Question {
  title: string
  text: string
  confirmText?: string
  /** May still be on its way from the last time, which is asked first. */
  order?: PaidOrder
}

/**
 * A run that costs words: it asks first, and there is one at a time however often its button is tapped. A yes from
 * somebody who has left meanwhile starts nothing.
 */
export function usePaidRun(isWanted: StillWanted = () => true) {
  const running = ref(false)
  let asking = false

  async function start(
    { text, order, confirmText = '确认', ...question }: Question,
    run: () => Promise<unknown>,
  ) {
    if (asking || running.value) return
    asking = true
    const mayAsk = !order || (await order.mayBegin())
    const agreed = mayAsk && (await showConfirm(text, { ...question, confirmText }))
    asking = false
    if (!agreed || !isWanted()) return
    running.value = true
    try {
      await run()
    } finally {
      running.value = false
    }
  }

  return { running, start }
}
