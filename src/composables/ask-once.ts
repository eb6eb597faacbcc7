import { isUnanswered } from '@/api/answers'
import { cancelledText, maybePaidText } from '@/api/failure-words'
import type { ApiReply } from '@/api/records/reply'
import { isRefused } from '@/api/replies'
import { failureOf } from '@/api/request-client'
import { paidOrder, type Ordered, type PaidOrder } from './paid-order'

interface PaidRequest extends Ordered {
  /** Where the page itself asks about the price. */
  agree?: () => Promise<boolean>
  /** Sends it, with the order as the `isWanted` of the call. */
  ask: (order: PaidOrder) => Promise<ApiReply>
  /**
   * What the service has made of the last order, which had `known` before it; undefined when there is nothing. Nobody
   * orders again where it rejects.
   */
  find?: (known: any) => Promise<ApiReply | undefined>
  /** It is always found, or costs nothing more: no question, and no other words than its own. */
  isSafe?: boolean
}

const lost = () => failureOf({ message: maybePaidText, msg: maybePaidText, isUnanswered: true })

/**
 * For what the service makes and is paid for. Where it has not answered, what it may have made is looked for, at once
 * and before anybody pays for the same again; where nothing is found, the author decides. Rejects when nothing came,
 * as after a declined price where they would rather wait.
 */
export async function askOnce({
  agree,
  ask,
  find,
  isSafe = false,
  ...ordered
}: PaidRequest): Promise<ApiReply> {
  const order = paidOrder(ordered)
  async function look() {
    const former = order.former()
    const found = former && (await find?.(former.known))
    if (found) order.settle()
    return found
  }

  const found = await look()
  if (found) return found
  const mayBegin = isSafe || (await order.mayBegin())
  if (!mayBegin || (agree && !(await agree()))) throw new Error(cancelledText)

  const outcome = await ask(order).catch((failure) => failure)
  const isFailure = outcome instanceof Error
  if (!isUnanswered(outcome)) {
    order.answered(!isFailure && !isRefused(outcome))
    if (isFailure) throw outcome
    return outcome
  }
  // Without a connection it has never left.
  if (!order.isOpen()) throw outcome
  const late = await look().catch((failure) => {
    if (isSafe) throw failure
  })
  if (late) return late
  throw isSafe ? outcome : lost()
}
