import { ref } from 'vue'
import { cancelledText } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { showConfirm } from '@/shell/dialogs'
import { sendPaidRequest, type SendOptions } from './send-paid-request'
import type { PaidRequest } from './create-paid-request'

export interface PriceQuestion {
  title: string
  text: string
  confirmText?: string
  /**
   * The object that `createPaidRequest` has returned, if you use that function. With this object, `confirmAndRun` can
   * tell that an earlier request for the same result may still be running, and first asks whether to pay again.
   */
  paidRequest?: PaidRequest
}

/**
 * For a button that costs credits. Asks the user before anything is sent, and ignores further taps until the request
 * has ended. If the page is closed while the question is open, nothing is sent.
 */
export function usePaidRequest(isWanted: IsWanted = () => true) {
  /**
   * True from the tap on the button until the request has ended, also while the user is asked to confirm the price.
   */
  const busy = ref(false)
  /**
   * True while the request is running, but not yet while the page asks the user to confirm a price. If the service
   * quotes the price, the user is asked to confirm it after the request has started, so this is already true then.
   */
  const running = ref(false)

  /**
   * Shows `text` as a question, and calls `run` if the user agrees. Use this if the result arrives in several parts,
   * such as a stream. If it arrives in a single reply, use `sendPaid`.
   */
  async function confirmAndRun(
    { text, paidRequest, confirmText = '确认', ...question }: PriceQuestion,
    run: () => Promise<unknown>,
  ) {
    if (busy.value) return
    busy.value = true
    try {
      const mayRetry = !paidRequest || (await paidRequest.confirmRetry())
      const agreed = mayRetry && (await showConfirm(text, { ...question, confirmText }))
      if (!agreed || !isWanted()) return
      running.value = true
      await run()
    } finally {
      busy.value = running.value = false
    }
  }

  const trackRunning =
    <A extends unknown[], T>(work: (...values: A) => Promise<T>) =>
    async (...values: A) => {
      running.value = true
      return work(...values).finally(() => (running.value = false))
    }

  /**
   * Sends a request with `sendPaidRequest`, which never charges the user twice for the same result without asking. If
   * the result arrives in several parts, such as a stream, use `confirmAndRun`.
   *
   * Resolves with undefined if the user declines the question of the page (`confirmPrice`), or does not want to send
   * the request again. Rejects with the message `cancelledText` if the user declines the price that the service quotes.
   */
  async function sendPaid<Data>({
    confirmPrice,
    send,
    findResult,
    ...options
  }: Omit<SendOptions<Data>, 'isWanted'>) {
    if (busy.value) return undefined
    busy.value = true
    let isSent = false
    try {
      return await sendPaidRequest({
        ...options,
        isWanted,
        findResult: findResult && trackRunning(findResult),
        confirmPrice: async () => (!confirmPrice || (await confirmPrice())) && isWanted(),
        send: trackRunning((paidRequest) => {
          isSent = true
          return send(paidRequest)
        }),
      })
    } catch (failure) {
      if (isSent || (failure as Error).message !== cancelledText) throw failure
      return undefined
    } finally {
      busy.value = false
    }
  }

  return { busy, running, confirmAndRun, sendPaid }
}

export type PaidRequestState = ReturnType<typeof usePaidRequest>
