import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'
import { cancelledText } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { numberOrZero } from '@/api/replies'
import { sendPaidRequest } from '@/composables/send-paid-request'
import { callComicAction } from './comic-action'

export type BilledKind = 'split' | 'shot' | 'scene'

/** The price of a request, and what the user can pay with. */
export interface BillingQuote {
  action?: BilledKind
  quantity?: number
  /** In credits, like `word_balance`. */
  total_cost?: number
  word_balance?: number
  free_split_remaining?: number
  free_shots_remaining?: number
  can_use_free?: boolean
}

interface QuoteDefaults {
  billingAction: BilledKind
  quantity: number
}

interface PriceQuestion extends QuoteDefaults {
  id: number
  cost: number
  wordBalance: number
  freeLeft: number
  canUseFree: boolean
  isWanted: IsWanted
  resolve: (token: string) => void
  reject: (failure: unknown) => void
}

const questionCancelledText = '已取消'
export const cancelledError = () => new Error(questionCancelledText)
/** Whether the user has declined the price, or chose to wait for the previous request instead of paying again. */
export const isCancelled = (failure: unknown) =>
  [questionCancelledText, cancelledText].includes((failure as Error).message)

/**
 * Asks the user to agree to prices. If several requests need an answer, the user sees one question at a time, the
 * oldest first.
 */
export function usePriceQuestions() {
  const questions = shallowReactive<PriceQuestion[]>([])
  const question = computed(() => questions[0])
  let lastId = 0

  const useFree = ref(false)
  // Each new price question preselects 使用免费机会 (use a free request) if the user has free requests left. After the last
  // question, the selection is not reset, because it is still visible while the dialog closes.
  watch(question, (next) => next && (useFree.value = next.canUseFree), { flush: 'sync' })
  /** True while the payment is being sent. Further taps are ignored, so that the user is charged only once. */
  const confirming = ref(false)

  const addQuestion = (quote: BillingQuote, defaults: QuoteDefaults, isWanted: IsWanted) =>
    new Promise<string>((resolve, reject) => {
      const billingAction = quote.action || defaults.billingAction
      questions.push({
        id: ++lastId,
        billingAction,
        quantity: numberOrZero(quote.quantity || defaults.quantity),
        cost: numberOrZero(quote.total_cost),
        wordBalance: numberOrZero(quote.word_balance),
        freeLeft: numberOrZero(
          billingAction === 'split' ? quote.free_split_remaining : quote.free_shots_remaining,
        ),
        canUseFree: Boolean(quote.can_use_free),
        isWanted,
        resolve,
        reject,
      })
    })

  /**
   * Asks the user to agree to the price. Resolves with a token that pays for the request. The credits are charged
   * when the service creates the token, even if its reply is lost.
   */
  async function confirmAndPay(
    subject: string,
    quote: BillingQuote,
    defaults: QuoteDefaults,
    isWanted: IsWanted,
  ) {
    const send = async (paidRequest: IsWanted) => ({
      code: 200,
      data: await addQuestion(quote, defaults, paidRequest),
    })
    const reply = await sendPaidRequest({ kind: 'comic', subject, isWanted, send }).catch((failure) => {
      // Only the payment has failed: the service has not begun to generate anything. `isReplyLost: false` keeps the
      // caller from looking for a result.
      throw Object.assign(failure, { isReplyLost: false })
    })
    return reply.data as string
  }

  /** Answers the question that is open. If `agreed` is true, the credits are charged. */
  async function closeBillingSheet(agreed: boolean) {
    const [current] = questions
    if (!current || confirming.value) return
    if (agreed) {
      const { billingAction, quantity, isWanted } = current
      confirming.value = true
      isWanted.markSent?.()
      await callComicAction('confirm_comic_billing', {
        action: billingAction,
        quantity,
        use_free: useFree.value,
      })
        .then((reply) => reply?.token || reply?.billing_token || '')
        .then(current.resolve, current.reject)
      confirming.value = false
    } else current.reject(cancelledError())
    questions.shift()
  }

  /**
   * All price questions that can still be cancelled. A question to which the user has just agreed is left out,
   * because the credits may already have been charged.
   */
  const unansweredQuestions = () => questions.slice(confirming.value ? 1 : 0)
  function cancelQuestions(unwanted: PriceQuestion[]) {
    for (const question of unwanted) {
      questions.splice(questions.indexOf(question), 1)
      question.reject(cancelledError())
    }
  }
  watch(() => unansweredQuestions().filter(({ isWanted }) => !isWanted()), cancelQuestions)
  onScopeDispose(() => cancelQuestions(unansweredQuestions()))

  return { question, useFree, confirming, confirmAndPay, closeBillingSheet }
}
