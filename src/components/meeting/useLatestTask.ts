import { mayBeCharged, outcomeOf } from '@/api/outcomes'
import type { LatestMeeting } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, includesId, isSameId, recordOrEmpty } from '@/api/replies'
import { findPendingResult, sendConfirmedRequest } from '@/composables/send-paid-request'
import {
  createPaidRequest,
  type PaidRequestOptions,
  type PaidRequest,
} from '@/composables/create-paid-request'
import { showAlert } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { askAbout } from './useMeetingTask'

/** What a meeting is begun with, or found as. */
export type MeetingStartReply = ApiReply<{ task_id?: Id; taskId?: Id }>

/** What has a new name has begun, though the service has failed after that; not where it says what is missing. */
export function successIfStarted(outcome: MeetingStartReply, former: readonly unknown[]): MeetingStartReply {
  const { task_id, taskId } = replyData(outcome)
  const id = task_id || taskId
  return id && mayBeCharged(outcome) && !includesId(former, id)
    ? { code: 200, data: { task_id: id } }
    : outcome
}

/**
 * The user's last task in one place. Where the service tells of it, by `ask`, a task that was paid for is found although
 * the answer to its beginning was lost; elsewhere its author is asked before they pay for another one.
 */
export function useLatestTask(
  ordered: Omit<PaidRequestOptions, 'snapshot'>,
  ask?: () => Promise<ApiReply<{ task?: LatestMeeting | null }>>,
) {
  /** The last one that the service has told of: empty for none, undefined while that is unknown. */
  let known: Id | undefined
  const newPaidRequest = () => createPaidRequest({ ...ordered, snapshot: () => known })

  /** Rejects while the service does not say whether there is one. */
  async function look(): Promise<LatestMeeting | undefined> {
    const task = recordOrEmpty((await askAbout(ask!()))?.task)
    const task_id = (known = task.task_id ?? '')
    return task_id ? { ...task, task_id } : undefined
  }

  /** One that has come since. */
  async function findNew(before?: Id): Promise<ApiReply<LatestMeeting> | undefined> {
    const task = before === undefined ? undefined : await look()
    return task && !isSameId(task.task_id, before) ? { code: 200, data: task } : undefined
  }
  const findLost = async () => ask && (await findPendingResult({ ...ordered, findResult: findNew }))?.data

  const find = async (): Promise<LatestMeeting | undefined> => (await findLost()) ?? look()

  let isAsking = false
  /**
   * Ahead of any price: one without an answer is looked for, or asked about. False where `takeUp` goes on with it, or its
   * author would rather wait.
   */
  async function confirmRetry(
    takeUp: (lost: LatestMeeting) => Promise<boolean> = async () => false,
  ): Promise<boolean> {
    if (isAsking) return false
    isAsking = true
    try {
      const lost = await findLost()
      return lost ? !(await takeUp(lost)) : await newPaidRequest().confirmRetry()
    } catch {
      if (hasLoginToken()) void showAlert('暂时无法确认会议是否已经开始，请稍后再试')
      return false
    } finally {
      isAsking = false
    }
  }

  /** Resolves with the answer, or with why there is none. `last` is the one that its user sees. */
  async function begin(
    start: (paidRequest: PaidRequest) => Promise<MeetingStartReply>,
    last: Id,
  ): Promise<MeetingStartReply> {
    const reply = await outcomeOf(
      sendConfirmedRequest<{ task_id?: Id }>(newPaidRequest(), {
        send: (paidRequest) =>
          outcomeOf(start(paidRequest)).then((outcome) => successIfStarted(outcome, [known, last])),
        findResult: ask && findNew,
      }),
    )
    if (hasSuccessCode(reply)) known = replyData(reply).task_id ?? known
    return reply
  }

  return { find, confirmRetry, begin }
}
