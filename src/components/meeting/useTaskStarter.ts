import { containsAny } from '@/api/failure-keywords'
import { isOutcomeUnknown, mayBeCharged, outcomeOf } from '@/api/outcomes'
import type { LatestMeeting } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import {
  hasSuccessCode,
  replyData,
  includesId,
  isRefused,
  isSameId,
  recordOrEmpty,
  replyText,
} from '@/api/replies'
import { findPendingResult, sendConfirmedRequest } from '@/composables/send-paid-request'
import {
  createPaidRequest,
  type PaidRequestOptions,
  type PaidRequest,
} from '@/composables/create-paid-request'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { dataIfFound } from './useTaskWatcher'

/** The reply to the request that starts a meeting. Some replies call the id `task_id`, others `taskId`. */
export type MeetingStartReply = ApiReply<{ task_id?: Id; taskId?: Id }>

/**
 * An error reply may contain the id of a new task: the meeting (a discussion between AI characters) has started in
 * spite of the error. Such a reply is turned into a success.
 *
 * Exception: if the error rules out a charge, for example because credits are missing, the meeting has not started.
 */
export function successIfStarted(
  outcome: MeetingStartReply,
  existingIds: readonly unknown[],
): MeetingStartReply {
  const { task_id, taskId } = replyData(outcome)
  const id = task_id || taskId
  return id && mayBeCharged(outcome) && !includesId(existingIds, id)
    ? { code: 200, data: { task_id: id } }
    : outcome
}

/** Login expired, request too slow, too many requests: the service may give another answer later. */
const temporaryRefusalCodes = [401, 408, 429]
/** Some temporary refusals have the code 0. Only their text tells that there were too many requests, or maintenance. */
const temporaryRefusalKeywords = ['频繁', '维护', '稍后']
/** Some refusals have the code 0, or only `success: false`. From 500 on, the service has failed, not refused. */
function isFinalRefusal(failure: ApiReply) {
  const code = Number(failure?.code ?? 0)
  return (
    !isOutcomeUnknown(failure) &&
    isRefused(failure) &&
    code < 500 &&
    !temporaryRefusalCodes.includes(code) &&
    !containsAny(replyText(failure, ''), temporaryRefusalKeywords)
  )
}

/**
 * Finds and starts the user's meetings for one story or world, without charging the user twice. In a meeting, AI
 * characters discuss what happens next. The service runs it as a task, which takes minutes.
 *
 * If the reply to the request that starts a meeting is lost, `loadLatest` finds the meeting. Without `loadLatest`,
 * the user is asked before they pay for another meeting.
 */
export function useTaskStarter(
  requestOptions: Omit<PaidRequestOptions, 'snapshot'>,
  loadLatest?: () => Promise<ApiReply<{ task?: LatestMeeting | null }>>,
) {
  /** The id of the user's latest meeting. Empty if the user has had none, undefined if it is not known yet. */
  let latestId: Id | undefined
  const newPaidRequest = () => createPaidRequest({ ...requestOptions, snapshot: () => latestId })

  /**
   * Loads the user's latest meeting. Returns undefined if there has been none, and rejects if the request has failed.
   */
  async function findLatest(): Promise<LatestMeeting | undefined> {
    const task = recordOrEmpty((await dataIfFound(loadLatest!()))?.task)
    const task_id = (latestId = task.task_id ?? '')
    return task_id ? { ...task, task_id } : undefined
  }

  /**
   * Looks for a meeting that has started although the reply to the start request was lost. `previousId` is the id of
   * the latest meeting before that request. If the latest meeting now has another id, it is the new one.
   */
  async function findNewTask(previousId?: Id): Promise<ApiReply<LatestMeeting> | undefined> {
    const task = previousId === undefined ? undefined : await findLatest()
    return task && !isSameId(task.task_id, previousId) ? { code: 200, data: task } : undefined
  }
  const findPendingTask = async () =>
    loadLatest && (await findPendingResult({ ...requestOptions, findResult: findNewTask }))?.data

  /**
   * Resolves with undefined if there is no meeting, or if the service refuses to look for one: the user could otherwise
   * never start their first. Rejects after other failures, since the user may have paid for a meeting already.
   */
  const findPendingOrLatest = async (): Promise<LatestMeeting | undefined> =>
    (await findPendingTask()) ??
    findLatest().catch((failure) => {
      if (!isFinalRefusal(failure)) throw failure
      return undefined
    })

  let isConfirming = false
  /**
   * Call this before the user is asked about the price of a new meeting. If the reply to the last start request was
   * lost, looks for the meeting that this request has started, and passes it to `resumeTask`. If there is none, the
   * user may have to confirm that they want to pay again.
   *
   * Returns false if no new meeting should be started: the earlier one was resumed, the user would rather wait, or
   * the app could not find out whether the earlier one has started.
   */
  async function resumeOrConfirmRetry(
    resumeTask: (task: LatestMeeting) => Promise<boolean> = async () => false,
  ): Promise<boolean> {
    if (isConfirming) return false
    isConfirming = true
    try {
      const pendingTask = await findPendingTask()
      return pendingTask ? !(await resumeTask(pendingTask)) : await newPaidRequest().confirmRetry()
    } catch {
      if (hasLoginToken()) void showAlert('暂时无法确认会议是否已经开始，请稍后再试')
      return false
    } finally {
      isConfirming = false
    }
  }

  /**
   * Starts a meeting. Resolves with the reply, or with the error.
   *
   * `shownTaskId` is the id of the meeting that the user sees now. If an error reply contains this id, no new meeting
   * has started. If it contains a new id, the meeting has started in spite of the error.
   */
  async function startMeeting(
    start: (paidRequest: PaidRequest) => Promise<MeetingStartReply>,
    shownTaskId: Id,
  ): Promise<MeetingStartReply> {
    const reply = await outcomeOf(
      sendConfirmedRequest<{ task_id?: Id }>(newPaidRequest(), {
        send: (paidRequest) =>
          outcomeOf(start(paidRequest)).then((outcome) => successIfStarted(outcome, [latestId, shownTaskId])),
        findResult: loadLatest && findNewTask,
      }),
    )
    if (hasSuccessCode(reply)) latestId = replyData(reply).task_id ?? latestId
    return reply
  }

  return { findPendingOrLatest, resumeOrConfirmRetry, startMeeting }
}
