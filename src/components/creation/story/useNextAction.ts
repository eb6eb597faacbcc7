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
   * Whether the next step has content that `run` replaces, for example because the user has gone back to this step. The
   * dialog then says so.
   */
  replacesContent?: () => boolean
  /**
   * Returns a new paid request for the content that `run` generates. With it, the app finds an earlier request for
   * the same content that has had no reply yet, and warns the user before they pay again.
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
    const { isReady, problem, priceQuestion, replacesContent, newPaidRequest, run } = nextAction()
    if (!isReady()) return showProblem(problem)
    if (!priceQuestion) return run()
    const text = (replacesContent?.() ? '下一步已有的内容会被新内容替换。' : '') + priceQuestion
    // The callback does not wait for `run`, because `confirmAndRun` ignores taps on the button until the callback has
    // ended. In some wizards the user must be able to tap again if AI has sent nothing for a while.
    return confirmAndRun(
      { title: '提示', text, confirmText, paidRequest: newPaidRequest?.() },
      async () => void run(),
    )
  }
}
