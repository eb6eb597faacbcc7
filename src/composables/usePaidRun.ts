import { ref } from 'vue'
import { cancelledText } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import { showConfirm } from '@/shell/dialogs'
import { askOnce, type PaidRequest } from './ask-once'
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
  /** From the first question on. */
  const busy = ref(false)
  const running = ref(false)

  async function start(
    { text, order, confirmText = '确认', ...question }: Question,
    run: () => Promise<unknown>,
  ) {
    if (busy.value) return
    busy.value = true
    try {
      const mayAsk = !order || (await order.mayBegin())
      const agreed = mayAsk && (await showConfirm(text, { ...question, confirmText }))
      if (!agreed || !isWanted()) return
      running.value = true
      await run()
    } finally {
      busy.value = running.value = false
    }
  }

  const whileRunning =
    <A extends unknown[], T>(work: (...values: A) => Promise<T>) =>
    async (...values: A) => {
      running.value = true
      return work(...values).finally(() => (running.value = false))
    }

  /** For what comes with one reply: see `askOnce`. Undefined where its author has said no, or would rather wait. */
  async function request<Data>({ agree, ask, find, ...paid }: Omit<PaidRequest<Data>, 'isWanted'>) {
    if (busy.value) return undefined
    busy.value = true
    let isSent = false
    try {
      return await askOnce({
        ...paid,
        isWanted,
        find: find && whileRunning(find),
        agree: async () => (!agree || (await agree())) && isWanted(),
        ask: whileRunning((order) => {
          isSent = true
          return ask(order)
        }),
      })
    } catch (failure) {
      if (isSent || (failure as Error).message !== cancelledText) throw failure
      return undefined
    } finally {
      busy.value = false
    }
  }

  return { busy, running, start, request }
}

export type PaidRun = ReturnType<typeof usePaidRun>
