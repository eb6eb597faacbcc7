import { computed, onScopeDispose, ref, shallowReactive } from 'vue'
import { failureOf } from '@/api/request-client'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from './comic-action'

/** What a request costs, as the service says. */
interface BillingQuote {
  action?: BilledKind
  quantity?: number
  /** Words, like the balance. */
  total_cost?: number
  word_balance?: number
  free_split_remaining?: number
  free_shots_remaining?: number
  can_use_free?: boolean
}
export type BilledKind = 'split' | 'shot' | 'scene'

interface BilledOptions {
  /** Both count where the service does not say. */
  quantity?: number
  billingAction?: BilledKind
  /** The user has agreed to the price, and the order goes out. */
  onAgreed?: () => void
}

/** One price that a call waits for. */
interface Question {
  id: number
  action: BilledKind
  quantity: number
  cost: number
  wordBalance: number
  freeLeft: number
  canUseFree: boolean
  resolve: (token: string) => void
  reject: (failure: unknown) => void
}

const toNumber = (value: unknown) => Number(value) || 0
const cancelled = () => failureOf({ message: '已取消', isCancelled: true })

/** Whoever has said no knows it already. */
export const isCancelled = (failure: any): boolean => failure?.isCancelled === true

/** Orders that cost words, and the sheet in which their author agrees to each price. */
export function useBilling() {
  const isStillWanted = useStillWanted()
  /** The first one shows, the others wait for their turn. */
  const questions = shallowReactive<Question[]>([])
  let lastId = 0
  const useFree = ref(false)
  const confirming = ref(false)

  function ask(billing: BillingQuote, { quantity = 1, billingAction = 'shot' }: BilledOptions) {
    return new Promise<string>((resolve, reject) => {
      const action = billing.action || billingAction
      const free = action === 'split' ? billing.free_split_remaining : billing.free_shots_remaining
      questions.push({
        id: ++lastId,
        action,
        quantity: toNumber(billing.quantity || quantity),
        cost: toNumber(billing.total_cost),
        wordBalance: toNumber(billing.word_balance),
        freeLeft: toNumber(free),
        canUseFree: Boolean(billing.can_use_free),
        resolve,
        reject,
      })
      if (questions.length === 1) useFree.value = questions[0]!.canUseFree
    })
  }

  function next() {
    questions.shift()
    useFree.value = questions[0]?.canUseFree ?? false
  }

  /** Its author has left: whatever was not agreed to is off. What is being confirmed may be paid, and goes out. */
  onScopeDispose(() => questions.slice(confirming.value ? 1 : 0).forEach(({ reject }) => reject(cancelled())))

  async function closeBillingSheet(agreed: boolean) {
    const [question] = questions
    if (!question || confirming.value) return
    if (!agreed) {
      next()
      return question.reject(cancelled())
    }
    const { action, quantity } = question
    confirming.value = true
    try {
      const reply = await callComicAction('confirm_comic_billing', {
        action,
        quantity,
        use_free: useFree.value,
      })
      question.resolve(reply?.token || reply?.billing_token || '')
    } catch (failure) {
      question.reject(failure)
    }
    confirming.value = false
    next()
  }

  /** Sends an action that costs words, once its author has agreed. Rejects as `isCancelled` when they have not. */
  async function callBilledComicAction<Data = any>(
    action: string,
    body: object,
    options: BilledOptions = {},
  ): Promise<Data> {
    const isPaid = 'billing_token' in body
    if (!isPaid && !isStillWanted()) throw cancelled()
    const reply = await callComicAction(action, body)
    if (reply?.need_confirm) {
      if (!isStillWanted() || !(await showConfirm(reply.message || '确定要继续吗？'))) throw cancelled()
      return callBilledComicAction(action, { ...body, confirmed: true }, options)
    }
    if (reply?.need_billing_confirm) {
      if (!isStillWanted()) throw cancelled()
      const billing_token = await ask(reply.billing ?? {}, options)
      options.onAgreed?.()
      return callBilledComicAction(action, { ...body, billing_token }, options)
    }
    return reply
  }

  return {
    callBilledComicAction,
    question: computed(() => questions[0]),
    useFree,
    confirming,
    closeBillingSheet,
  }
}

export type Billing = ReturnType<typeof useBilling>
