import { isReplyLost, outcomeOf } from '@/api/outcomes'
import { cancelledText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { findPendingResult } from '@/composables/send-paid-request'
import { hasPendingRequest, type PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { worldIdOf, type WorldPlan } from '../plan'

const earlierResultTexts = {
  text: '上一份文案已经写好，没有再次付费',
  map: '上一张地图已经画好，无需再次付费',
}
type Kind = keyof typeof earlierResultTexts
type PendingReply<Data> = Promise<ApiReply<Data> | undefined>
/**
 * Returns whether a text or map that was found on the service may replace the current one. May ask the user. Used
 * after the reply to a request was lost.
 */
type MayReplace = () => boolean | Promise<boolean>

/**
 * The requests for texts and maps whose result was not shown yet. The key consists of the kind of request and the id
 * of the world. They are kept outside of the page, so that the user can leave it and come back.
 */
const pendingReplies = new Map<string, PendingReply<any>>()

const kindAndSubject = (kind: Kind, plan: WorldPlan) => ({
  kind: `world_${kind}`,
  subject: worldIdOf(plan) ?? 0,
})

/** Whether a text or map was requested and its reply is missing: the user may have paid for it. */
export const isRequestPending = (kind: Kind, plan: WorldPlan) => hasPendingRequest(kindAndSubject(kind, plan))

interface WorldRequestOptions<Data> {
  /** Called if the reply to an earlier request was lost. Looks on the service for the text or map. */
  findResult: () => PendingReply<Data>
  showMessage: (text: string) => void
}

/**
 * Requests the text or the map of a world. If the reply to an earlier request was lost, the app looks for its result
 * before the user pays again.
 */
export function useWorldRequest<Data>(
  kind: Kind,
  plan: WorldPlan,
  { findResult, showMessage }: WorldRequestOptions<Data>,
) {
  const isWanted = useStillWanted()
  const { busy, running, sendPaid } = usePaidRequest(isWanted)
  const requestKey = () => Object.values(kindAndSubject(kind, plan)).join(':')

  /**
   * Looks on the service for the text or map of an earlier request whose reply was lost. If `mayReplace` forbids to
   * replace the current text or map with it, throws an error, so that no new request is sent and paid for.
   */
  const findResultIf = (mayReplace: MayReplace) => async () => {
    const found = await findResult()
    if (found && !(await mayReplace())) throw new Error(cancelledText)
    return found
  }

  /** Waits for the reply. If the user has left the page by then, the reply is kept for their next visit. */
  async function waitForReply(key: string, pendingReply: PendingReply<Data>) {
    const outcome = await outcomeOf(pendingReply)
    const hasReply = !isReplyLost(outcome) && outcome!.message !== cancelledText
    if (isWanted() || !hasReply) pendingReplies.delete(key)
    return pendingReply
  }

  /** Sends the request once the user has accepted the price. Resolves with undefined if the user declines. */
  async function confirmAndSend(
    confirmPrice: () => Promise<boolean>,
    sendRequest: (paidRequest: PaidRequest) => Promise<ApiReply<Data>>,
    mayReplace: MayReplace = () => true,
  ): PendingReply<Data> {
    if (busy.value) return undefined
    const key = requestKey()
    let isSent = false
    const pendingReply = sendPaid({
      ...kindAndSubject(kind, plan),
      findResult: findResultIf(mayReplace),
      isSlow: true,
      confirmPrice,
      send(paidRequest) {
        isSent = true
        return sendRequest(paidRequest)
      },
    })
    pendingReplies.set(key, pendingReply)
    const reply = await waitForReply(key, pendingReply)
    if (reply && !isSent) showMessage(earlierResultTexts[kind])
    return reply
  }

  return {
    isWanted,
    busy,
    running,
    confirmAndSend,
    /**
     * Returns a promise of the text or map for which the user was still waiting when they left the page. Returns
     * undefined if there is none.
     */
    waitForEarlierReply(): PendingReply<Data> | undefined {
      const pendingReply = pendingReplies.get(requestKey())
      return pendingReply && waitForReply(requestKey(), pendingReply)
    },
    findPendingResult: (mayReplace: MayReplace) =>
      findPendingResult({ ...kindAndSubject(kind, plan), findResult: findResultIf(mayReplace) }),
  }
}
