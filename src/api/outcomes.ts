import type { HttpReply } from '@/platform/http'
import { containsAny, notChargedKeywords } from './failure-keywords'
import type { ApiError, ApiReply } from './records/reply'
import {
  nestedReplyData,
  parseList,
  parseRecord,
  isRefused,
  readableReason,
  replyText,
  withoutCodeZero,
  type ReplyFields,
} from './replies'

/** Has waited for the service in vain. What it says is not meant for users. */
export const isGateway = (status: number) => status === 502 || status === 504

const isRecord = (body: unknown) => typeof body === 'object' && body !== null

/**
 * Whether the service itself has answered, by a record or by refusing. Otherwise nobody knows what has come of the
 * request: it may have been carried out, and paid for.
 */
export const isServiceReply = ({ status, data }: Pick<HttpReply, 'status' | 'data'>) =>
  !isGateway(status) && (isRecord(data) || (status >= 400 && status < 500))

/** What the service itself has said; nothing from anybody in its place. */
export const serviceReply = (reply: Pick<HttpReply, 'status' | 'data'>) =>
  isServiceReply(reply) ? reply.data : undefined

/** What a call of `api` has come to, resolved or rejected. */
type Outcome = ApiReply | ApiError | null | undefined

/** It was sent, and the service itself has not answered. */
export const isReplyLost = (outcome: Outcome) => !isRecord(outcome) || outcome?.isReplyLost === true

/** Nobody knows what has come of it: a service that has failed may have done it before, too. */
export const isOutcomeUnknown = (outcome: Outcome) =>
  isReplyLost(outcome) || Number(outcome?.response?.status) >= 500

const isUnpaid = (refusal: ApiReply) =>
  Number(refusal.code) === 402 || containsAny(replyText(refusal, ''), notChargedKeywords)

/** The same of what costs words: a service that names what is missing or forbidden has taken nothing. */
export const mayBeCharged = (outcome: Outcome) =>
  isReplyLost(outcome) || (isOutcomeUnknown(outcome) && !isUnpaid(outcome as ApiReply))

const hasReplied = (outcome: Outcome) => !isReplyLost(outcome) && !(outcome instanceof Error)

/** Of replies that may come without any verdict: the service itself has answered, and does not say no. */
export const isNotRefused = (outcome: Outcome) => hasReplied(outcome) && !isRefused(outcome as ApiReply)

type Field = [name: string, value: unknown]
const verdictFields = ['code', 'success', 'msg', 'message', 'response']
/** What stands beside an answer, and gives no reason for anything. */
export const successText = /^(ok|[a-z ]*\bsuccess\w*|((?!请先|请您)[^不未没无])*成功)[！!。.]?$/i

/** Beside a reason, a time or the number of the request is no answer. */
const isAnswer = ([name, value]: Field) => name === 'total' || isRecord(value)

/** Whether a reply holds what was asked for. Empty data beside a reason does not. */
function tells(reply: ApiReply, counts: (field: Field) => boolean) {
  const reason = replyText(reply, '')
  const fields = Object.entries(Object(reply.data ?? reply)).filter(
    ([name, value]) => (value ?? null) !== null && !verdictFields.includes(name),
  )
  if (!reason) return fields.length > 0 || Boolean(reply.data)
  return successText.test(reason) || fields.some((field) => isRecord(reply.data) || counts(field))
}

/** The same of a question, which changes nothing: beside its answer 0 is no verdict. */
export function hasRequestedData(outcome: Outcome, counts = isAnswer) {
  const reply = outcome as ApiReply
  return hasReplied(outcome) && !isRefused(tells(reply, counts) ? withoutCodeZero(reply) : reply)
}

/** For questions that `useRemoteValue` or `sendOnce` asks: what comes without a verdict is the answer. */
export function withSuccessFlag<T>(
  ask: () => Promise<ApiReply<T>>,
  counts?: typeof isAnswer,
): () => Promise<ApiReply<ReplyFields<T>>>
export function withSuccessFlag(ask: () => Promise<ApiReply>, counts = isAnswer) {
  return async (): Promise<ApiReply> => {
    const reply = await ask()
    const isAnswered = hasRequestedData(reply, counts) && parseRecord(reply)
    return isAnswered ? { success: true, data: parseList(reply.data) ?? nestedReplyData(reply) } : reply
  }
}

/** Why the service has refused, in its own words, whichever way the refusal came; else the other text. */
export const refusalReason = (outcome: Outcome, otherwise: string) =>
  (!isReplyLost(outcome) && readableReason(outcome)) || otherwise

const closed = [403, 404]
/** Of such an outcome that is no yes: its reader may not see it, or nobody can. Anything else may be mended by asking again. */
export const isForbiddenOrGone = (outcome: Outcome) => closed.includes(Number(outcome?.code))

/** What a call has come to, resolved or rejected: a failure has the fields of a reply. */
export const outcomeOf = <Reply extends ApiReply | undefined>(call: Promise<Reply>): Promise<Reply> =>
  call.catch((failure) => failure)
