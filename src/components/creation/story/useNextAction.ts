import type { StillWanted } from '@/api/quote'
import type { PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'

/** From one step of a wizard to the next, by a run of the service or without. */
export interface NextAction {
  label: string
  isReady: () => boolean
  /** What is missing otherwise; empty where that is plain to see. */
  problem: string
  /** The question before a run that costs words. */
  priceQuestion?: string
  /** What that run is for. */
  newPaidRequest?: () => PaidRequest
  run: () => unknown
}

interface NextActionOptions {
  nextAction: () => NextAction
  isWanted: StillWanted
  say: (problem: string) => unknown
  /** To the question about a price. */
  confirmText?: string
}

/** Takes the way that its author stands before. */
export function useNextAction({ nextAction, isWanted, say, confirmText = '确定继续' }: NextActionOptions) {
  const { confirmAndRun } = usePaidRequest(isWanted)

  return function goOn() {
    const { isReady, problem, priceQuestion, newPaidRequest, run } = nextAction()
    if (!isReady()) return say(problem)
    if (!priceQuestion) return run()
    // The wizard tells itself how long a run holds its author up: one that has fallen silent does so no more.
    return confirmAndRun(
      { title: '提示', text: priceQuestion, confirmText, paidRequest: newPaidRequest?.() },
      async () => void run(),
    )
  }
}
