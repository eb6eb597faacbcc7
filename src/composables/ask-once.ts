import { isUnanswered, isUndecided, mayBePaid, outcomeOf } from '@/api/answers'
import { cancelledText, maybePaidText, networkText } from '@/api/failure-words'
import type { ApiReply } from '@/api/records/reply'
import { isRefused } from '@/api/replies'
import { failureOf } from '@/api/request-client'
import { paidOrder, type Ordered, type PaidOrder } from './paid-order'

interface Sending<Data> {
  /** Sends it, with the order as the `isWanted` of the call. */
  ask: (order: PaidOrder) => Promise<ApiReply<Data>>
  /**
   * What the service has made of the last order, which had `known` before it; undefined when there is nothing. Nobody
   * orders again where it rejects. Left out where nobody can look.
   */
  find?: (known: any) => Promise<ApiReply<Data> | undefined>
  /** It is always found, or costs nothing more: no question, and no other words than its own. */
  isSafe?: boolean
  /** It is made for minutes: what a service has begun before it failed cannot be found at once. */
  isSlow?: boolean
}

export interface PaidRequest<Data = any> extends Ordered, Sending<Data> {
  /** Where the page itself asks about the price. */
  agree?: () => Promise<boolean>
}

async function look<Data>(order: PaidOrder, find: PaidRequest<Data>['find']) {
  const former = order.former()
  const found = former && (await find?.(former.known))
  if (found) order.settle()
  return found
}

/** What has come of an order without an answer, for a page that opens again: nothing is asked, and nothing ordered. */
export const findOrdered = <Data>({
  find,
  ...ordered
}: Pick<PaidRequest<Data>, 'kind' | 'subject' | 'find'>) =>
  look(paidOrder({ ...ordered, isWanted: () => false }), find)

const unanswered = (message: string) => failureOf({ message, msg: message, isUnanswered: true })

/**
 * The second half of `askOnce`: sends an order whose author has agreed to everything, and looks for what has come of it
 * where no answer came. The refusal of a service that has failed is told, and believed only once nothing is found: what
 * is slow, or cannot be looked for, is asked about before it is ordered again.
 */
export async function sendOrder<Data>(
  order: PaidOrder,
  { ask, find, isSafe = false, isSlow = false }: Sending<Data>,
): Promise<ApiReply<Data>> {
  const outcome = (await outcomeOf(ask(order))) ?? unanswered(networkText)
  let isAnswered = !isUnanswered(outcome)
  // Without a connection it has never left.
  if (!isAnswered && !order.isOpen()) throw navigator.onLine ? outcome : unanswered(networkText)

  // Looked for whatever the service says: its words only decide what is believed where nobody can look.
  const mayBeMade = order.isOpen() && isUndecided(outcome)
  const late =
    mayBeMade &&
    (await look(order, find).catch((failure) => {
      if (!mayBePaid(outcome)) return
      if (isSafe || failure?.message === cancelledText) throw failure
      isAnswered = false
    }))
  if (late) return late
  if (!isAnswered) throw isSafe ? outcome : unanswered(maybePaidText)

  const isFailure = outcome instanceof Error
  const isMade = !isFailure && !isRefused(outcome)
  const canLook = isSafe || (find && !isSlow && order.isTraceable())
  if (isMade || canLook || !mayBePaid(outcome)) order.answered(isMade)
  if (isFailure) throw outcome
  return outcome
}

/**
 * For what the service makes and is paid for. Where it has not answered, what it may have made is looked for, at once
 * and before anybody pays for the same again; where nothing is found, the author decides. Rejects when nothing came,
 * as after a declined price where they would rather wait.
 */
export async function askOnce<Data>({
  agree,
  ask,
  find,
  isSafe,
  isSlow,
  ...ordered
}: PaidRequest<Data>): Promise<ApiReply<Data>> {
  const order = paidOrder(ordered)
  const found = await look(order, find)
  if (found) return found
  const mayBegin = isSafe || (await order.mayBegin())
  if (!mayBegin || (agree && !(await agree()))) throw new Error(cancelledText)
  return sendOrder(order, { ask, find, isSafe, isSlow })
}
