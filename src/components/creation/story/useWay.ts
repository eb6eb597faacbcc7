import type { StillWanted } from '@/api/quote'
import type { PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'

/** From one step of a wizard to the next, by a run of the service or without. */
export interface Way {
  label: string
  isReady: () => boolean
  /** What is missing otherwise; empty where that is plain to see. */
  problem: string
  /** The question before a run that costs words. */
  price?: string
  /** What that run is for. */
  newPaidRequest?: () => PaidRequest
  run: () => unknown
}

interface WayOptions {
  way: () => Way
  isWanted: StillWanted
  say: (problem: string) => unknown
  /** To the question about a price. */
  confirmText?: string
}

/** Takes the way that its author stands before. */
export function useWay({ way, isWanted, say, confirmText = '确定继续' }: WayOptions) {
  const { confirmAndRun } = usePaidRequest(isWanted)

  return function goOn() {
    const { isReady, problem, price, newPaidRequest, run } = way()
    if (!isReady()) return say(problem)
    if (!price) return run()
    // The wizard tells itself how long a run holds its author up: one that has fallen silent does so no more.
    return confirmAndRun(
      { title: '提示', text: price, confirmText, paidRequest: newPaidRequest?.() },
      async () => void run(),
    )
  }
}
