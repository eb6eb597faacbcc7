import { isReplyLost, outcomeOf } from '@/api/outcomes'
import { cancelledText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { findPendingResult } from '@/composables/send-paid-request'
import { hasPendingRequest, type PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { worldIdOf, type WorldPlan } from '../plan'

const foundTexts = {
  text: '上一份文案已经写好，没有再次付费',
  map: '上一张地图已经画好，无需再次付费',
}
type Kind = keyof typeof foundTexts
type Answer<Data> = Promise<ApiReply<Data> | undefined>
/** Whether what was found may take the place of what there is. */
type MayTake = () => boolean | Promise<boolean>

/** By kind, which tells what it holds, and world, until a page that is still open has taken it. */
const underWay = new Map<string, Answer<any>>()

const orderOf = (kind: Kind, plan: WorldPlan) => ({ kind: `world_${kind}`, subject: worldIdOf(plan) ?? 0 })

/** It was asked for, and nobody has answered. */
export const isRequestPending = (kind: Kind, plan: WorldPlan) => hasPendingRequest(orderOf(kind, plan))

interface Needs<Data> {
  /** What the service has made since. */
  find: () => Answer<Data>
  show: (text: string) => void
}

/** The world's text or its map: the last one is looked for before anybody pays again. */
export function useWorldRequest<Data>(kind: Kind, plan: WorldPlan, { find, show }: Needs<Data>) {
  const isWanted = useStillWanted()
  const { busy, running, request } = usePaidRequest(isWanted)
  const nameOf = () => Object.values(orderOf(kind, plan)).join(':')

  /** What may not be taken is remembered, and found again later. */
  const findIf = (mayTake: MayTake) => async () => {
    const found = await find()
    if (found && !(await mayTake())) throw new Error(cancelledText)
    return found
  }

  /** What the service says to a page that was left waits for the next one. */
  async function take(name: string, answer: Answer<Data>) {
    const outcome = await outcomeOf(answer)
    const isSaid = !isReplyLost(outcome) && outcome!.message !== cancelledText
    if (isWanted() || !isSaid) underWay.delete(name)
    return answer
  }

  /** Undefined where its author has said no. */
  async function confirmAndSend(
    confirmPrice: () => Promise<boolean>,
    ask: (paidRequest: PaidRequest) => Promise<ApiReply<Data>>,
    mayTake: MayTake = () => true,
  ): Answer<Data> {
    if (busy.value) return undefined
    const name = nameOf()
    let isSent = false
    const answer = request({
      ...orderOf(kind, plan),
      findResult: findIf(mayTake),
      isSlow: true,
      confirmPrice,
      send(paidRequest) {
        isSent = true
        return ask(paidRequest)
      },
    })
    underWay.set(name, answer)
    const reply = await take(name, answer)
    if (reply && !isSent) show(foundTexts[kind])
    return reply
  }

  return {
    isWanted,
    busy,
    running,
    confirmAndSend,
    /** From a page that was left; undefined when there is nothing to wait for. */
    runningRequest(): Answer<Data> | undefined {
      const answer = underWay.get(nameOf())
      return answer && take(nameOf(), answer)
    },
    findPendingResult: (mayTake: MayTake) =>
      findPendingResult({ ...orderOf(kind, plan), findResult: findIf(mayTake) }),
  }
}
