import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import { containsAny, notChargedKeywords, creditKeywords } from '@/api/failure-keywords'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, replyData, isRefused, readableReason } from '@/api/replies'
import type { Draft, Sent, Wishes } from './useDrafts'

interface Order {
  play_id: Id
  character_id: Id
  portrait_id: Id
  params: Wishes
}
export type Submission =
  | { state: 'taken'; task_id: Id; log_id: Id }
  | { state: 'refused'; reason: string; needsWords: boolean }
  /** Nobody knows whether it was begun, and paid for. */
  | { state: 'unknown'; reason: string }

const newToken = () => `${Date.now()}_${Math.random().toString(36).slice(2, 10)}`

/** So long a second try brings what the first one was paid for; later its user wants another picture. */
const keptFor = 30 * 24 * 60 * 60_000
/** So long it may be on its way; what has come of it by then stands among the results. */
const mayLast = 30 * 60_000
const ageOf = ({ client_token }: Sent) => Date.now() - parseInt(client_token, 10)

const isSame = (sent: Sent, { portrait_id, params }: Order) =>
  JSON.stringify([String(sent.portrait_id), sent.params]) === JSON.stringify([String(portrait_id), params])

const endedLogin = 401

function readSubmission(reply: ApiReply): Submission {
  if (isReplyLost(reply)) return { state: 'unknown', reason: '' }
  const { task_id, id, log_id } = replyData(reply)
  if (task_id || id) return { state: 'taken', task_id: task_id || id, log_id: log_id || 0 }
  const code = Number(reply.code)
  const reason = readableReason(reply)
  const needsWords = code === 402 || containsAny(reason, creditKeywords)
  const mayHaveBegun = isOutcomeUnknown(reply) || isSuccess(reply) || code === endedLogin
  const isUnpaid = needsWords || (!isSuccess(reply) && containsAny(reason, notChargedKeywords))
  const isRefusal = isUnpaid || (!mayHaveBegun && (isRefused(reply) || Boolean(reason)))
  if (isRefusal) return { state: 'refused', reason, needsWords }
  return { state: 'unknown', reason: isSuccess(reply) ? '' : reason }
}

const isDecided = (submission: Submission) =>
  submission.state === 'refused'
    ? submission.needsWords || Boolean(submission.reason)
    : submission.state === 'taken'

/** The same order keeps its token until the service has taken it or said why not: whoever sends it again pays once. */
export async function submitPlay(order: Order, draft: Draft): Promise<Submission> {
  const { portrait_id } = order
  const params = { ...order.params }
  const isFirst = !draft.sent || ageOf(draft.sent) > keptFor || !isSame(draft.sent, order)
  if (isFirst) draft.sent = { client_token: newToken(), portrait_id, params }
  const { client_token } = draft.sent!
  draft.keep()
  const reply = await outcomeOf(api.submitGuguPlay({ ...order, params, client_token }))
  const submission = readSubmission(reply)
  // A refusal says nothing of an earlier try without an answer, but nobody is held up by that for good.
  const isAlone = isFirst || (draft.sent && ageOf(draft.sent) > mayLast)
  const isOver = isDecided(submission) && (isAlone || submission.state === 'taken')
  if (isOver && draft.sent?.client_token === client_token) {
    if (submission.state === 'taken') draft.taken = JSON.stringify(params)
    draft.sent = null
    draft.keep()
  }
  return submission
}
