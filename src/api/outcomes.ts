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

/** A gateway sends these statuses if it gets no valid reply from the service. Its message is not meant for users. */
export const isGatewayError = (status: number) => status === 502 || status === 504

const isRecord = (body: unknown) => typeof body === 'object' && body !== null

/**
 * Whether a reply comes from the service itself: it is a JSON record, or a refusal with a status from 400 to 499.
 * Other replies, such as the error page of a gateway, do not tell whether the service has carried out the request.
 */
export const isServiceReply = ({ status, data }: Pick<HttpReply, 'status' | 'data'>) =>
  !isGatewayError(status) && (isRecord(data) || (status >= 400 && status < 500))

/** Returns the body of a reply if it comes from the service itself (see `isServiceReply`), otherwise undefined. */
export const serviceReply = (reply: Pick<HttpReply, 'status' | 'data'>) =>
  isServiceReply(reply) ? reply.data : undefined

/** The reply of a call, or the error that it rejected with: see `outcomeOf`. */
type Outcome = ApiReply | ApiError | null | undefined

/**
 * Whether the reply to a request was lost: the connection broke, or the reply did not come from the service itself
 * (see `isServiceReply`). The service may have carried out the request all the same.
 */
export const isReplyLost = (outcome: Outcome) => !isRecord(outcome) || outcome?.isReplyLost === true

/**
 * Whether the service may have carried out a request that it did not confirm. This is so if the reply was lost, and
 * also after a server error, which may have happened when the work was already done.
 */
export const isOutcomeUnknown = (outcome: Outcome) =>
  isReplyLost(outcome) || Number(outcome?.response?.status) >= 500

/**
 * Whether the service refuses a request for a reason that rules out a charge, such as missing credits or sensitive
 * content.
 */
const saysNotCharged = (refusal: ApiReply) =>
  Number(refusal.code) === 402 || containsAny(replyText(refusal, ''), notChargedKeywords)

/**
 * Whether the user may have been charged for a request that the service did not confirm: the reply was lost, or there
 * was a server error that does not rule out a charge.
 */
export const mayBeCharged = (outcome: Outcome) =>
  isReplyLost(outcome) || (isOutcomeUnknown(outcome) && !saysNotCharged(outcome as ApiReply))

const hasResolved = (outcome: Outcome) => !isReplyLost(outcome) && !(outcome instanceof Error)

/**
 * Whether the service has replied and not refused. Use this for calls whose successful replies may have neither
 * `code` nor `success`.
 */
export const isNotRefused = (outcome: Outcome) => hasResolved(outcome) && !isRefused(outcome as ApiReply)

type Field = [name: string, value: unknown]
const nonDataFields = ['code', 'success', 'msg', 'message', 'response']
/**
 * Matches messages that only say that a request has succeeded, such as 获取成功. They are never the reason for a refusal.
 */
export const successTextPattern = /^(ok|[a-z ]*\bsuccess\w*|((?!请先|请您)[^不未没无])*成功)[！!。.]?$/i

/**
 * Whether a field of a reply is data that the app has asked for. Refusals may contain fields, too, such as a time or
 * a request number. So only a record, a list or a total counts as data.
 */
const isDataField = ([name, value]: Field) => name === 'total' || isRecord(value)

/**
 * Whether a reply contains the data that the app has asked for. An empty list counts as data if the reply has no
 * message, or only one such as 获取成功. With any other message, the reply may be a refusal.
 */
function containsData(reply: ApiReply, isData: (field: Field) => boolean) {
  const reason = replyText(reply, '')
  const fields = Object.entries(Object(reply.data ?? reply)).filter(
    ([name, value]) => (value ?? null) !== null && !nonDataFields.includes(name),
  )
  if (!reason) return fields.length > 0 || Boolean(reply.data)
  return successTextPattern.test(reason) || fields.some((field) => isRecord(reply.data) || isData(field))
}

/** Whether a call that loads data has succeeded. Code 0 only means a refusal if no data comes with it. */
export function hasRequestedData(outcome: Outcome, isData = isDataField) {
  const reply = outcome as ApiReply
  return hasResolved(outcome) && !isRefused(containsData(reply, isData) ? withoutCodeZero(reply) : reply)
}

/**
 * Wraps a call that loads data, for `useRemoteValue` and `createOnceSender`. They expect the code 200 or `success: true`,
 * which some calls do not send. If such a call has succeeded, `success: true` is added.
 */
export function withSuccessFlag<T>(
  load: () => Promise<ApiReply<T>>,
  isData?: typeof isDataField,
): () => Promise<ApiReply<ReplyFields<T>>>
export function withSuccessFlag(load: () => Promise<ApiReply>, isData = isDataField) {
  return async (): Promise<ApiReply> => {
    const reply = await load()
    const record = hasRequestedData(reply, isData) && parseRecord(reply)
    return record ? { success: true, data: parseList(reply.data) ?? nestedReplyData(reply) } : reply
  }
}

/** Returns the reason that the service gives for a refusal, or `fallback` if it gives none that users can read. */
export const refusalReason = (outcome: Outcome, fallback: string) =>
  (!isReplyLost(outcome) && readableReason(outcome)) || fallback

const forbiddenOrGoneCodes = [403, 404]
/**
 * Whether a call failed because the user may not see something (403), or because it does not exist (404). After any
 * other failure, a retry may help.
 */
export const isForbiddenOrGone = (outcome: Outcome) => forbiddenOrGoneCodes.includes(Number(outcome?.code))

/**
 * Resolves with the reply of a call or, if the call rejects, with its error, which has the same fields as a reply.
 */
export const outcomeOf = <Reply extends ApiReply | undefined>(call: Promise<Reply>): Promise<Reply> =>
  call.catch((failure) => failure)
