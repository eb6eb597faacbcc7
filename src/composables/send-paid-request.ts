import { isReplyLost, isOutcomeUnknown, mayBeCharged, outcomeOf } from '@/api/outcomes'
import { cancelledText, maybeChargedText, networkText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import { isRefused } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { createPaidRequest, type PaidRequest, type PaidRequestOptions } from './create-paid-request'

interface ConfirmedSendOptions<Data> {
  /**
   * Sends the request. Pass `paidRequest` to the API call as `isWanted`: it tells whether the user still wants the
   * result, and also stores the request on the device. So the app can look for the result if the reply is lost.
   */
  send: (paidRequest: PaidRequest) => Promise<ApiReply<Data>>
  /**
   * Looks for the result of a request whose reply was lost. `snapshot` tells which results existed before that
   * request, for example by the id of the newest one. Resolves with undefined if there is no new result.
   *
   * If `findResult` rejects, nothing is sent again. Leave it out if the service cannot be asked for the result.
   */
  findResult?: (snapshot: any) => Promise<ApiReply<Data> | undefined>
  /** Set this if the service does not charge for a retry. The user is not asked before a retry then. */
  isRetryFree?: boolean
  /**
   * Set this if the service works on the result for minutes. After a server error, the result may still appear. So
   * the request stays pending, and the next attempt looks for the result first.
   */
  isSlow?: boolean
}

export interface SendOptions<Data = any> extends PaidRequestOptions, ConfirmedSendOptions<Data> {
  /** Asks the user to agree to the price. Leave it out if the API call in `send` asks the user itself. */
  confirmPrice?: () => Promise<boolean>
}

async function recoverResult<Data>(paidRequest: PaidRequest, findResult: SendOptions<Data>['findResult']) {
  const pending = paidRequest.oldestPending()
  const result = pending && (await findResult?.(pending.known))
  if (result) paidRequest.clearPending()
  return result
}

/** Looks for the result of an earlier request whose reply was lost. Does not send the request again. */
export const findPendingResult = <Data>({
  findResult,
  ...options
}: Pick<SendOptions<Data>, 'kind' | 'subject' | 'findResult'>) =>
  recoverResult(createPaidRequest({ ...options, isWanted: () => false }), findResult)

const createNoReplyError = (message: string) => createApiError({ message, msg: message, isReplyLost: true })

/**
 * Sends a request to which the user has already agreed. If the reply is lost, or the service fails with an error, the
 * result may exist all the same. So the app looks for it, and returns it if it is found.
 */
export async function sendConfirmedRequest<Data>(
  paidRequest: PaidRequest,
  { send, findResult, isRetryFree = false, isSlow = false }: ConfirmedSendOptions<Data>,
): Promise<ApiReply<Data>> {
  const outcome = (await outcomeOf(send(paidRequest))) ?? createNoReplyError(networkText)
  let hasReply = !isReplyLost(outcome)
  // The request was never sent, so there is no result to look for.
  if (!hasReply && !paidRequest.isPending())
    throw navigator.onLine ? outcome : createNoReplyError(networkText)

  // Look for the result even if the service says that nothing was charged, since this may be wrong. If the app cannot
  // look for the result, it has to trust the service.
  const mayHaveResult = paidRequest.isPending() && isOutcomeUnknown(outcome)
  const result =
    mayHaveResult &&
    (await recoverResult(paidRequest, findResult).catch((failure) => {
      if (!mayBeCharged(outcome)) return
      if (isRetryFree || failure?.message === cancelledText) throw failure
      hasReply = false
    }))
  if (result) return result
  if (!hasReply) throw isRetryFree ? outcome : createNoReplyError(maybeChargedText)

  const isFailure = outcome instanceof Error
  const hasSucceeded = !isFailure && !isRefused(outcome)
  // After a server error the result may still exist, and the user may have been charged for it. Then the request
  // stays pending, so that the next attempt looks for the result or asks the user before paying again.
  const isResultRuledOut = isRetryFree || (findResult && !isSlow && paidRequest.canRecognizeResult())
  if (hasSucceeded || isResultRuledOut || !mayBeCharged(outcome)) paidRequest.markReplied(hasSucceeded)
  if (isFailure) throw outcome
  return outcome
}

/**
 * Sends a request that costs credits, without charging the user twice for the same result.
 *
 * If the reply to an earlier such request was lost, its result is looked for first. If it is not found, but the
 * service may still be working on it, the user decides whether to pay again.
 *
 * Rejects if the user declines or the request fails. If the service refuses in a normal reply, resolves with that
 * reply.
 */
export async function sendPaidRequest<Data>({
  confirmPrice,
  send,
  findResult,
  isRetryFree,
  isSlow,
  ...options
}: SendOptions<Data>): Promise<ApiReply<Data>> {
  const paidRequest = createPaidRequest(options)
  const result = await recoverResult(paidRequest, findResult)
  if (result) return result
  const maySend = isRetryFree || (await paidRequest.confirmRetry())
  if (!maySend || (confirmPrice && !(await confirmPrice()))) throw new Error(cancelledText)
  return sendConfirmedRequest(paidRequest, { send, findResult, isRetryFree, isSlow })
}
