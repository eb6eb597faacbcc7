import { toRef } from 'vue'
import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import type { MeetingTask } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, isSameId, recordOrEmpty } from '@/api/replies'
import { successIfStarted, type MeetingStartReply } from '@/components/meeting/useLatestTask'
import {
  useMeeting,
  type DiscussionKind,
  type MeetingCalls,
  type Refusal,
} from '@/components/meeting/useMeeting'
import type { TaskOptions } from '@/components/meeting/useMeetingTask'
import { isPaymentRequired, serviceReplyOr } from '@/components/world/creation/request'
import { offerCredits } from '@/components/world/creation/useCreationContext'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { fewestAttendants, idOf, idsIn } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { emptyPlan, hasQuest, stepOf, subjectOf } from '../plan'
import { seatingLines } from './waiting-lines'

const failedText = '创建会议任务失败'

const progress: Record<string, 'done' | 'failed'> = {
  success: 'done',
  2: 'done',
  failed: 'failed',
  3: 'failed',
}
const taskOptions: TaskOptions = {
  progressOf: (status) => progress[String(status)] ?? 'running',
  timeoutText: '会议超时，请稍后重试',
  waitsForReply: true,
}

/** Whatever the code, a meeting with a name has begun; where none is named the former one goes on. */
function namingTask(reply: MeetingStartReply, former?: Id): MeetingStartReply {
  const { task_id, taskId } = replyData(reply)
  const id = task_id || taskId || (hasSuccessCode(reply) && former)
  return id && !isPaymentRequired(reply) ? { code: 200, data: { task_id: id } } : reply
}

/** One in which nobody has said anything is over all the same. What was said before it stands in the plan. */
function withResult(reply: ApiReply<MeetingTask>): ApiReply<MeetingTask> {
  const task = replyData(reply)
  const { discussion, actual_cost } = recordOrEmpty(task.result)
  return { ...reply, data: { ...task, result: { discussion, actual_cost } } }
}

export type ChapterMeeting = ReturnType<typeof useChapterMeeting>

/** What the characters say about the next chapter. Called with every opening of the drawer. */
export function useChapterMeeting(drawer: ChapterDrawer) {
  const { plan, isOpen } = drawer
  /** They take the place of those who attend once the service has named their meeting. */
  let invited = plan.attending

  const start: MeetingCalls['start'] = async (more, isWanted) => {
    const sent = {
      story_id: drawer.story.id,
      worldview_id: drawer.story.worldview_id ?? 0,
      target_word_count: plan.form.words,
      appearing_character_ids: idsIn(drawer.appearing),
      attending_character_ids: JSON.stringify(invited),
      user_opinion: plan.form.plot,
      ...more,
    }
    const outcome = await outcomeOf(api.startChapterMeeting(sent, isWanted))
    const reply = isOutcomeUnknown(outcome)
      ? successIfStarted(outcome, [plan.meeting.task_id])
      : namingTask(serviceReplyOr(outcome, failedText), more.parent_task_id)
    if (hasSuccessCode(reply) && !more.parent_task_id) {
      plan.attending = invited
      plan.meeting.cost = 0
    }
    return reply
  }

  const talk = useMeeting({
    paidRequest: { kind: 'chapter_meeting', subject: drawer.story.id },
    calls: {
      start,
      query: (task) => api.queryChapterMeetingTask(task).then(withResult),
      markTimeout: api.markChapterMeetingTimeout,
      markRead: api.markChapterMeetingRead,
    },
    taskOptions,
    record: plan.meeting,
    isWanted: isOpen,
    opinion: toRef(plan, 'opinion'),
    waitingMessages: () => seatingLines(drawer.members.filter((member) => invited.includes(idOf(member)))),
    onResult() {
      // More was said under the name of the meeting that it was written from.
      if (isSameId(plan.quest.task_id, plan.meeting.task_id)) plan.quest = emptyPlan().quest
    },
    onFailed: (message) => void showAlert(message),
  })

  function tell(kind: DiscussionKind, { code, message }: Refusal) {
    if (kind === 'opening') drawer.step = stepOf.cast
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

  async function begin(kind: DiscussionKind, attending: string[]) {
    invited = attending
    drawer.step = stepOf.meeting
    const refusal = await (drawer.meetingRequest = talk.begin(kind, subjectOf(plan)))
    if (refusal) tell(kind, refusal)
  }

  /** Some of them may have left the story since. */
  async function mayGoOn() {
    if (drawer.attending.length >= fewestAttendants) return talk.confirmRetry()
    drawer.step = stepOf.cast
    drawer.needsOthers = true
    void showAlert('请选择2-10个参会角色')
    return false
  }

  /** Goes on with what the last opening has begun. */
  async function resume() {
    await drawer.meetingRequest
    if (!isOpen()) return
    talk.resume()
    // A quest that was lost is found from where it was asked for.
    if (drawer.step === stepOf.quest && !hasQuest(plan) && !drawer.runs.quest.running)
      drawer.step = stepOf.meeting
    const { running, subject } = plan.meeting
    if (drawer.step === stepOf.meeting && !running && subject !== subjectOf(plan)) drawer.step = stepOf.cast
  }

  return {
    talk,
    confirmRetry: () => talk.confirmRetry(),
    start: (attending: string[]) => begin('opening', attending),
    mayGoOn,
    goOn: () => begin('continuation', drawer.attending.map(idOf)),
    resume,
  }
}
