import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import { containsAny, notChargedKeywords, creditKeywords } from '@/api/failure-keywords'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, replyData, isRefused, readableReason } from '@/api/replies'
import type { Draft, SentRequest, ParamValues } from './useDrafts'

interface AdventureRequest {
  play_id: Id
  character_id: Id
  portrait_id: Id
  params: ParamValues
}
export type Submission =
  | { state: 'accepted'; task_id: Id; log_id: Id }
  | { state: 'refused'; reason: string; needsCredits: boolean }
  /** The reply was lost or unclear. The service may have charged the user and begun to generate the image. */
  | { state: 'unknown'; reason: string }

const newToken = () => `${Date.now()}_${Math.random().toString(36).slice(2, 10)}`

/**
 * Within this time a retry sends the same `client_token`, by which the service recognises the retry and does not
 * charge again. A later request gets a new token, because the user probably wants a new image.
 */
const tokenLifetimeMs = 30 * 24 * 60 * 60_000
/** An adventure never takes longer than this. After that its result is in the list of earlier results. */
const maxRunTimeMs = 30 * 60_000
const ageMsOf = ({ client_token }: SentRequest) => Date.now() - parseInt(client_token, 10)

const hasSameChoices = (sent: SentRequest, { portrait_id, params }: AdventureRequest) =>
  JSON.stringify([String(sent.portrait_id), sent.params]) === JSON.stringify([String(portrait_id), params])

const unauthorized = 401

function readSubmission(reply: ApiReply): Submission {
  if (isReplyLost(reply)) return { state: 'unknown', reason: '' }
  const { task_id, id, log_id } = replyData(reply)
  if (task_id || id) return { state: 'accepted', task_id: task_id || id, log_id: log_id || 0 }
  const code = Number(reply.code)
  const reason = readableReason(reply)
  const needsCredits = code === 402 || containsAny(reason, creditKeywords)
  const mayHaveBegun = isOutcomeUnknown(reply) || isSuccess(reply) || code === unauthorized
  const isNotCharged = needsCredits || (!isSuccess(reply) && containsAny(reason, notChargedKeywords))
  const isRefusal = isNotCharged || (!mayHaveBegun && (isRefused(reply) || Boolean(reason)))
  if (isRefusal) return { state: 'refused', reason, needsCredits }
  return { state: 'unknown', reason: isSuccess(reply) ? '' : reason }
}

const isFinal = (submission: Submission) =>
  submission.state === 'refused'
    ? submission.needsCredits || Boolean(submission.reason)
    : submission.state === 'accepted'

/**
 * Starts an adventure. Until the service has accepted or refused it, every retry with the same choices sends the same
 * token, so that the user is charged only once, even if they have tried other choices meanwhile.
 */
export async function submitPlay(request: AdventureRequest, draft: Draft): Promise<Submission> {
  const { portrait_id } = request
  const params = { ...request.params }
  const recentRequests = draft.sent.filter((sent) => ageMsOf(sent) <= tokenLifetimeMs)
  const earlierAttempt = recentRequests.find((sent) => hasSameChoices(sent, request))
  const attempt = earlierAttempt ?? { client_token: newToken(), portrait_id, params }
  const { client_token } = attempt
  const withoutAttempt = (requests: SentRequest[]) =>
    requests.filter((sent) => sent.client_token !== client_token)
  draft.sent = [...withoutAttempt(recentRequests), attempt]
  draft.portraitId = portrait_id
  draft.store()
  const reply = await outcomeOf(api.submitGuguPlay({ ...request, params, client_token }))
  const submission = readSubmission(reply)
  // The service does not charge again for a request with the same `client_token`. So keep this token after a refused
  // retry: the first attempt may still be running, until `maxRunTimeMs` have passed.
  const isOnlyAttempt = !earlierAttempt || ageMsOf(attempt) > maxRunTimeMs
  if (isFinal(submission) && (isOnlyAttempt || submission.state === 'accepted')) {
    if (submission.state === 'accepted')
      Object.assign(draft, { portraitId: '', acceptedParams: JSON.stringify(params) })
    draft.sent = withoutAttempt(draft.sent)
    draft.store()
  }
  return submission
}
