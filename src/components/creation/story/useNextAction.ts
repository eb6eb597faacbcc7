import type { StillWanted } from '@/api/quote'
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
  /** Asked before a generation that costs credits. */
  priceQuestion?: string
  /** Creates the paid request of that generation, so that the user is warned if an earlier one is still pending. */
  newPaidRequest?: () => PaidRequest
  run: () => unknown
}

interface NextActionOptions {
  nextAction: () => NextAction
  isWanted: StillWanted
  say: (problem: string) => unknown
  /** Label of the button that agrees to the price. */
  confirmText?: string
}

/** Returns the tap handler of a wizard's main button. */
export function useNextAction({ nextAction, isWanted, say, confirmText = '确定继续' }: NextActionOptions) {
  const { confirmAndRun } = usePaidRequest(isWanted)

  return function goOn() {
    const { isReady, problem, priceQuestion, newPaidRequest, run } = nextAction()
    if (!isReady()) return say(problem)
    if (!priceQuestion) return run()
    // `run` is not awaited, since this would ignore taps on the button until the run ends. If the service stops
    // answering, the wizard lets the user go on earlier.
    return confirmAndRun(
      { title: '提示', text: priceQuestion, confirmText, paidRequest: newPaidRequest?.() },
      async () => void run(),
    )
  }
}
