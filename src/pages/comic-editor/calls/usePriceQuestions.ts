import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'
import { cancelledText } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import { numberOrZero } from '@/api/replies'
import { sendPaidRequest } from '@/composables/send-paid-request'
import { callComicAction } from './comic-action'

export type BilledKind = 'split' | 'shot' | 'scene'

/** What a request costs, as the service says. */
export interface BillingQuote {
  action?: BilledKind
  quantity?: number
  /** Words, like the balance. */
  total_cost?: number
  word_balance?: number
  free_split_remaining?: number
  free_shots_remaining?: number
  can_use_free?: boolean
}

interface Usual {
  action: BilledKind
  quantity: number
}

interface PriceQuestion extends Usual {
  id: number
  cost: number
  wordBalance: number
  freeLeft: number
  canUseFree: boolean
  isWanted: StillWanted
  resolve: (token: string) => void
  reject: (failure: unknown) => void
}

const no = '已取消'
export const cancelled = () => new Error(no)
/** Its author has said no to a price, or would rather wait for the last order. */
export const isCancelled = (failure: unknown) => [no, cancelledText].includes((failure as Error).message)

/** Prices that wait for their author's yes: one shows, the others wait for their turn. */
export function usePriceQuestions() {
  const questions = shallowReactive<PriceQuestion[]>([])
  const question = computed(() => questions[0])
  let lastId = 0

  const useFree = ref(false)
  // After the last one the sheet still shows what was agreed to, while it closes.
  watch(question, (next) => next && (useFree.value = next.canUseFree), { flush: 'sync' })
  /** Between the yes and its token: one yes is one charge. */
  const confirming = ref(false)

  const show = (quote: BillingQuote, usual: Usual, isWanted: StillWanted) =>
    new Promise<string>((resolve, reject) => {
      const action = quote.action || usual.action
      questions.push({
        id: ++lastId,
        action,
        quantity: numberOrZero(quote.quantity || usual.quantity),
        cost: numberOrZero(quote.total_cost),
        wordBalance: numberOrZero(quote.word_balance),
        freeLeft: numberOrZero(action === 'split' ? quote.free_split_remaining : quote.free_shots_remaining),
        canUseFree: Boolean(quote.can_use_free),
        isWanted,
        resolve,
        reject,
      })
    })

  /** Resolves with the token that stands for the yes. The words are taken with it, whether an answer comes or not. */
  async function askPrice(subject: string, quote: BillingQuote, usual: Usual, isWanted: StillWanted) {
    const send = async (paidRequest: StillWanted) => ({
      code: 200,
      data: await show(quote, usual, paidRequest),
    })
    const paid = await sendPaidRequest({ kind: 'comic', subject, isWanted, send }).catch((failure) => {
      // What it was to pay for has not been ordered yet: there is nothing to look for.
      throw Object.assign(failure, { isReplyLost: false })
    })
    return paid.data as string
  }

  async function closeBillingSheet(agreed: boolean) {
    const [open] = questions
    if (!open || confirming.value) return
    if (agreed) {
      const { action, quantity, isWanted } = open
      confirming.value = true
      isWanted.markSent?.()
      await callComicAction('confirm_comic_billing', { action, quantity, use_free: useFree.value })
        .then((reply) => reply?.token || reply?.billing_token || '')
        .then(open.resolve, open.reject)
      confirming.value = false
    } else open.reject(cancelled())
    questions.shift()
  }

  /** What is being confirmed may be paid already, and goes on. */
  const undecided = () => questions.slice(confirming.value ? 1 : 0)
  function withdraw(unwanted: PriceQuestion[]) {
    for (const question of unwanted) {
      questions.splice(questions.indexOf(question), 1)
      question.reject(cancelled())
    }
  }
  watch(() => undecided().filter(({ isWanted }) => !isWanted()), withdraw)
  // Their author has left.
  onScopeDispose(() => withdraw(undecided()))

  return { question, useFree, confirming, askPrice, closeBillingSheet }
}
