import { toRef } from 'vue'
import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { MeetingTask } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, isSameId, numberOrZero, recordOrEmpty } from '@/api/replies'
import { successIfStarted, type MeetingStartReply } from '@/components/meeting/useTaskStarter'
import {
  useMeeting,
  type DiscussionKind,
  type MeetingCalls,
  type Refusal,
} from '@/components/meeting/useMeeting'
import type { TaskOptions } from '@/components/meeting/useTaskWatcher'
import { isPaymentRequired, serviceReplyOr } from '@/components/world/creation/request'
import { offerCredits } from '@/components/world/creation/useCreationContext'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { minAttendees, idOf, idsAsJson } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { emptyPlan, hasQuest, stepNumbers, meetingSubject } from '../plan'
import { buildMeetingLoadingLines } from './waiting-messages'

const failedText = '创建会议任务失败'

const progressByStatus: Record<string, 'done' | 'failed'> = {
  success: 'done',
  2: 'done',
  failed: 'failed',
  3: 'failed',
}
const taskOptions: TaskOptions = {
  progressOf: (status) => progressByStatus[String(status)] ?? 'running',
  timeoutText: '会议超时，请稍后重试',
  waitsForReply: true,
}

/**
 * The service may have started a meeting (a discussion of the characters) although its reply contains an error code.
 * If the reply contains the id of the meeting, turns the reply into a success, unless credits are missing.
 *
 * A success without an id means that an earlier meeting continues with its old id, `continuedTaskId`.
 */
function successIfIdKnown(reply: MeetingStartReply, continuedTaskId?: Id): MeetingStartReply {
  const { task_id, taskId } = replyData(reply)
  const id = task_id || taskId || (hasSuccessCode(reply) && continuedTaskId)
  return id && !isPaymentRequired(reply) ? { code: 200, data: { task_id: id } } : reply
}

/**
 * Makes sure that the reply contains a `result`, even if it is empty. Without it, `useMeeting` would treat a finished
 * meeting as failed. `full_discussion` is removed from the result, because it repeats messages that are already
 * stored on the device.
 */
function alwaysWithResult(reply: ApiReply<MeetingTask>): ApiReply<MeetingTask> {
  const task = replyData(reply)
  const { discussion, actual_cost } = recordOrEmpty(task.result)
  return { ...reply, data: { ...task, result: { discussion, actual_cost } } }
}

export type ChapterMeeting = ReturnType<typeof useChapterMeeting>

/** The meeting in which the characters discuss the next chapter. Created each time the drawer opens. */
export function useChapterMeeting(drawer: ChapterDrawer) {
  const { plan, isOpen } = drawer

  const startMeetingTask: MeetingCalls['startMeetingTask'] = async (extraFields, paidRequest) => {
    const requestBody = {
      story_id: drawer.story.id,
      worldview_id: drawer.story.worldview_id ?? 0,
      target_word_count: plan.form.words,
      appearing_character_ids: idsAsJson(drawer.appearingMembers),
      attending_character_ids: JSON.stringify(plan.invited),
      user_opinion: plan.form.plot,
      ...extraFields,
    }
    const outcome = await outcomeOf(api.startChapterMeeting(requestBody, paidRequest))
    return isOutcomeUnknown(outcome)
      ? successIfStarted(outcome, [plan.meeting.task_id])
      : successIfIdKnown(serviceReplyOr(outcome, failedText), extraFields.parent_task_id)
  }

  /**
   * Stores what the characters have discussed, and who has taken part. `plan.invited` is empty if an earlier
   * version of the app has started it.
   */
  function storeDiscussedChoices() {
    plan.meeting.subject = meetingSubject(plan)
    if (plan.invited.length) plan.attending = plan.invited
  }

  const baseMeeting = useMeeting({
    paidRequestOptions: { kind: 'chapter_meeting', subject: drawer.story.id },
    calls: {
      startMeetingTask,
      loadTask: (task) => api.queryChapterMeetingTask(task).then(alwaysWithResult),
      markTimeout: api.markChapterMeetingTimeout,
      markRead: api.markChapterMeetingRead,
    },
    taskOptions,
    record: plan.meeting,
    isWanted: isOpen,
    opinion: toRef(plan, 'opinion'),
    waitingMessages: () =>
      buildMeetingLoadingLines(drawer.members.filter((member) => plan.invited.includes(idOf(member)))),
    onResult({ actual_cost }, kind) {
      if (kind === 'opening') plan.meeting.cost = numberOrZero(actual_cost)
      storeDiscussedChoices()
      // The characters have said more, so the old quest (what the new chapter is about) is outdated. `hasQuest`
      // notices this only if the discussion has a new id. If the id is still the same, remove the quest here.
      if (isSameId(plan.quest.task_id, plan.meeting.task_id)) plan.quest = emptyPlan().quest
    },
    onFailed(message) {
      // Without an earlier discussion, the user can only continue the one that has failed.
      if (!baseMeeting.hasCharacterMessages.value) storeDiscussedChoices()
      leaveOutdatedMeeting()
      void showAlert(message)
    },
  })

  /**
   * Goes back from the last discussion to the step that starts a new meeting, if the user has changed the plot, the
   * length or the characters of the chapter since, or if there has been no discussion yet.
   */
  function leaveOutdatedMeeting() {
    const { running, subject } = plan.meeting
    if (drawer.step === stepNumbers.meeting && !running && subject !== meetingSubject(plan))
      drawer.step = stepNumbers.cast
  }

  function reportRefusal(kind: DiscussionKind, { code, message }: Refusal) {
    if (kind === 'opening') drawer.step = stepNumbers.cast
    const reason = message || failedText
    void reportFailedRun({
      message: reason,
      isWanted: isOpen,
      showMessage: () =>
        void (code === 402
          ? offerCredits(`${message || '字包不足'}，是否跳转到会员页面？`)
          : showAlert(reason)),
    })
  }

  async function startDiscussion(kind: DiscussionKind, attendingIds: string[]) {
    plan.invited = attendingIds
    drawer.step = stepNumbers.meeting
    const refusal = await (drawer.meetingRequest = baseMeeting.begin(kind))
    if (refusal) reportRefusal(kind, refusal)
  }

  /**
   * Whether the characters can continue their discussion. If too few of them are still in the story, opens the step
   * in which the user chooses characters for a new discussion.
   */
  async function confirmContinuation() {
    if (drawer.attendingMembers.length >= minAttendees) return baseMeeting.resumeOrConfirmRetry()
    drawer.step = stepNumbers.cast
    drawer.needsNewAttendees = true
    void showAlert('请选择2-10个参会角色')
    return false
  }

  /**
   * Called when the drawer opens. Waits for a discussion that is still running, and shows the step at which the user
   * has left the wizard. If the content of this step is missing or outdated, shows an earlier step.
   */
  async function resume() {
    await drawer.meetingRequest
    if (!isOpen()) return
    baseMeeting.waitIfRunning()
    // If the quest has not arrived, its step would be empty. Go back to the characters' discussion, where a button
    // requests the quest.
    if (drawer.step === stepNumbers.quest && !hasQuest(plan) && !drawer.requests.quest.running)
      drawer.step = stepNumbers.meeting
    leaveOutdatedMeeting()
  }

  return {
    baseMeeting,
    confirmRetry: () => baseMeeting.resumeOrConfirmRetry(),
    start: (attendingIds: string[]) => startDiscussion('opening', attendingIds),
    confirmContinuation,
    continueDiscussion: () => startDiscussion('continuation', drawer.attendingMembers.map(idOf)),
    resume,
  }
}
