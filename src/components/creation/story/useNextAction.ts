import type { IsWanted } from '@/api/quote'
import type { PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'

/**
 * What the main button of a wizard step does: it opens the next step, or has AI generate that step's content first.
 */
export interface NextAction {
  label: string
  isReady: () => boolean
  /** Shown if the step is not complete. If it is empty, the button is disabled instead. */
  problem: string
  /** Text of the dialog in which the user agrees to the price. Missing if `run` costs nothing. */
  priceQuestion?: string
  /**
   * Returns the paid request that generates the next step's content. It is only used to find out whether an earlier
   * one is still without a reply: the user is then warned before they pay again. `run` creates its own.
   */
  newPaidRequest?: () => PaidRequest
  run: () => unknown
}

interface NextActionOptions {
  nextAction: () => NextAction
  isWanted: IsWanted
  showProblem: (problem: string) => unknown
  /** Label of the button that agrees to the price. */
  confirmText?: string
}

/** Returns the tap handler of a wizard's main button. */
export function useNextAction({
  nextAction,
  isWanted,
  showProblem,
  confirmText = '确定继续',
}: NextActionOptions) {
  const { confirmAndRun } = usePaidRequest(isWanted)

  return function goOn() {
    const { isReady, problem, priceQuestion, newPaidRequest, run } = nextAction()
    if (!isReady()) return showProblem(problem)
    if (!priceQuestion) return run()
    // Do not wait for `run` here. While `confirmAndRun` waits for its callback, it ignores taps on the button. But in
    // some wizards this button has to work again if AI has sent nothing for a while.
    return confirmAndRun(
      { title: '提示', text: priceQuestion, confirmText, paidRequest: newPaidRequest?.() },
      async () => void run(),
    )
  }
}
