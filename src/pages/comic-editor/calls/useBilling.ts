import { isUnanswered } from '@/api/answers'
import type { ApiError, Id } from '@/api/records/reply'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from './comic-action'
import { cancelled, isCancelled, usePriceQuestions, type BilledKind } from './usePriceQuestions'

interface BilledOptions {
  /** Both count where the service does not say. */
  quantity?: number
  billingAction?: BilledKind
  /** The user has agreed to the price, and the order goes out. */
  onAgreed?: () => void
  /** Whom it waits for from now on. */
  onTurn?: (of: 'service' | 'author') => void
  /** Asked before anything is sent, and while its price waits for a yes. */
  isWanted?: () => boolean
}

/** Neither the way to the service, nor its login, nor its user stood against it. */
const isRefusal = (failure: ApiError) =>
  !isUnanswered(failure) && !isCancelled(failure) && Number(failure.code) !== 401

/** Orders that cost words. */
export function useBilling() {
  const isStillWanted = useStillWanted()
  const { askPrice, ...sheet } = usePriceQuestions()
  /** What was paid for and has failed, by what was ordered: the next try costs nothing. */
  const unspent = new Map<string, string>()

  /** Sends an action that costs words, once its author has agreed. Rejects with "已取消" when they have not. */
  async function callBilledComicAction<Data = any>(
    action: string,
    body: { page_id?: Id; shot_id?: Id; [field: string]: unknown },
    options: BilledOptions = {},
  ): Promise<Data> {
    const { quantity = 1, billingAction = 'shot', onAgreed, onTurn } = options
    const isWanted = () => isStillWanted() && options.isWanted?.() !== false
    const isPaid = 'billing_token' in body
    if (!isPaid && !isWanted()) throw cancelled()
    onTurn?.('service')
    const reply = await callComicAction(action, body)
    const isQuestion = reply?.need_confirm || reply?.need_billing_confirm
    if (!isQuestion) return reply
    if (!isWanted()) throw cancelled()
    onTurn?.('author')
    if (reply.need_confirm) {
      if (!(await showConfirm(reply.message || '确定要继续吗？'))) throw cancelled()
      return callBilledComicAction(action, { ...body, confirmed: true }, options)
    }
    const order = [action, body.page_id, body.shot_id].join()
    const kept = unspent.get(order)
    unspent.delete(order)
    const usual = { action: billingAction, quantity }
    const billing_token = kept ?? (await askPrice(reply.billing ?? {}, usual, isWanted))
    onAgreed?.()
    try {
      return await callBilledComicAction(action, { ...body, billing_token }, options)
    } catch (failure) {
      // The former try has used it, although nobody had said so.
      if (kept && isRefusal(failure as ApiError)) return callBilledComicAction(action, body, options)
      unspent.set(order, billing_token)
      throw failure
    }
  }

  return { callBilledComicAction, ...sheet }
}

export type Billing = ReturnType<typeof useBilling>
