import { computed, reactive, ref, toRef } from 'vue'
import { api } from '@/api'
import type { LatestMeeting, MeetingResult } from '@/api/records/meeting'
import type { StoryCastMember } from '@/api/records/world-story'
import { isHttpStatusText, isSameId, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useMeeting, type DiscussionKind, type Refusal } from '@/components/meeting/useMeeting'
import { offerCredits } from '@/components/world/creation/useCreationContext'
import { showGlobalToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { idsAsJson, mainCharacterFields } from '../cast/members'
import type { StoryDrawer, StoryMeeting } from '../drawer'
import { finishIfCreated } from '../finish/useStoryCreation'
import { meetingSubject, parseQuest, stepNumbers } from '../plan'
import { buildMeetingLoadingLines } from './seating-messages'

const meetingPrice = 2000
const [minAttendants, maxAttendants] = [2, 10]
const paymentRequiredCode = 402

/**
 * The meeting in which the characters discuss the new story. This function is called each time the drawer opens, but
 * a meeting only starts when `start` is called.
 */
export function useStoryMeeting(drawer: StoryDrawer): StoryMeeting {
  const { plan, context, worldId, isOpen } = drawer

  const baseMeeting = useMeeting({
    paidRequestOptions: { kind: 'story_meeting', subject: worldId },
    calls: {
      startMeetingTask: (continuationFields, paidRequest) =>
        api.startCharacterMeeting(
          {
            worldview_id: worldId,
            gender: plan.form.gender,
            appearing_character_ids: idsAsJson(plan.cast),
            attending_character_ids: idsAsJson(plan.attendants),
            ...mainCharacterFields(plan.cast),
            seed: Date.now(),
            ...continuationFields,
          },
          paidRequest,
        ),
      loadTask: api.queryMeetingTask,
      markTimeout: api.markMeetingTaskTimeout,
      markRead: api.markMeetingTaskRead,
      findLatest: () => api.getLatestMeetingTask({ worldview_id: worldId }),
    },
    isWanted: isOpen,
    opinion: toRef(plan, 'opinion'),
    waitingMessages: () => buildMeetingLoadingLines(plan.attendants, plan.form.gender),
    onResult: ({ word_count_remaining }) => context.updateCredits(word_count_remaining),
    onFailed(message) {
      showGlobalToast(message)
      restoreLastDiscussion(!message).catch(() => {
        if (!isOpen()) return
        // An empty chat would look as if the last discussion were lost. The first step looks for it again.
        hasSearched = false
        drawer.step = stepNumbers.audience
      })
    },
  })

  function reportRefusal(kind: DiscussionKind, { code, message }: Refusal) {
    if (kind === 'opening' || code === paymentRequiredCode) drawer.step = stepNumbers.cast
    const fallback = `${code ? '' : '网络异常，'}创建会议任务失败，请稍后重试`
    void reportFailedRun({
      message: (!isHttpStatusText(message) && message) || fallback,
      isWanted: isOpen,
      showMessage(reason) {
        if (code === paymentRequiredCode)
          return void offerCredits(`${message || '字包不足'}，是否跳转到会员页面？`)
        showGlobalToast(reason)
        if (code) void context.load()
      },
    })
  }

  /**
   * Starts or continues a discussion. If it does not start, for example because credits are missing, the plan gets the
   * characters of the last discussion back.
   */
  async function start(kind: DiscussionKind, attendants: StoryCastMember[]) {
    if (!(await context.checkOrOfferCredits(meetingPrice))) return
    const count = attendants.length
    if (count < minAttendants || count > maxAttendants)
      return showGlobalToast(`参会角色数量必须在 2-10 个之间（当前 ${count} 个），请调整后再试`)
    drawer.step = stepNumbers.meeting
    const currentSubject = meetingSubject(plan)
    const task_id = String(baseMeeting.taskId.value)
    const { attendants: previousAttendants } = plan
    if (baseMeeting.hasCharacterMessages.value)
      plan.continued = { task_id, cast: plan.met.cast, attendants: previousAttendants }
    plan.attendants = attendants
    const refusal = await (drawer.meetingRequest = baseMeeting.begin(kind))
    const hasStarted = String(baseMeeting.taskId.value) !== task_id
    if (!hasStarted) plan.attendants = previousAttendants
    // A discussion that has started is stored in `plan.met` even if the drawer was closed meanwhile. Otherwise the user
    // would not be told if it fails.
    if (!isOpen() && !hasStarted) return
    if (refusal) reportRefusal(kind, refusal)
    else plan.met = { task_id: String(baseMeeting.taskId.value), cast: currentSubject }
  }

  /**
   * Copies the choices for an earlier discussion to the plan: who took part, the story's characters, and its readers
   * (men or women). If the plan already belongs to this discussion, copies only who took part, because the user may
   * have changed the other choices since.
   */
  function applyCast(task_id: string, payload: NonNullable<LatestMeeting['payload']>) {
    const members = listOrEmpty<StoryCastMember>(payload.appearing_characters)
    const attendants = listOrEmpty<StoryCastMember>(payload.attending_characters)
    const appearing = members.length ? members : listOrEmpty<StoryCastMember>(payload.characters)
    const cast = appearing.length ? appearing : plan.cast
    if (attendants.length) plan.attendants = attendants
    else plan.attendants = cast.length <= maxAttendants ? [...cast] : []
    if (plan.met.task_id === task_id) return
    if (payload.gender) plan.form.gender = Number(payload.gender) === 2 ? 2 : 1
    plan.cast = cast
    plan.met = { task_id, cast: meetingSubject(plan) }
  }

  function applyQuest(task_id: string, result: MeetingResult) {
    if (result.story_quest) plan.quest = parseQuest(task_id, result)
  }

  const isSearching = ref(false)
  let hasSearched = false
  async function showLatest() {
    if (hasSearched) return true
    isSearching.value = true
    const search = async () => (await finishIfCreated(drawer)) || showEarlierMeeting()
    hasSearched = await search().then(
      () => true,
      () => false,
    )
    isSearching.value = false
    return hasSearched
  }

  /**
   * Shows the latest discussion of the characters in this world, or `found`: a discussion that has started although
   * the reply to its start was lost. Returns false if there is no discussion, or if the discussion has failed.
   */
  async function showEarlierMeeting(found?: LatestMeeting) {
    await drawer.meetingRequest
    const task = await baseMeeting.loadDiscussion(found)
    if (!task) return false
    const task_id = String(task.task_id)
    // If this discussion has failed and the user has not learned it yet, `plan.met` still names it.
    const isUnexplained = plan.met.task_id === task_id
    // If the discussion has failed, its characters do not replace those that the user has already chosen.
    if (!task.hasFailed || !plan.cast.length) applyCast(task_id, recordOrEmpty(task.payload))
    if (task.hasFailed) await restoreLastDiscussion(isUnexplained)
    else {
      applyQuest(task_id, recordOrEmpty(task.result))
      drawer.step = stepNumbers.meeting
    }
    return !task.hasFailed
  }

  /**
   * Called when a discussion has failed. Returns to the one before it, if any. If the chat no longer shows its messages,
   * because the drawer was closed meanwhile, loads them. With `isUnexplained`, tells the user what has happened, who would
   * otherwise take the earlier discussion for the new one, and pay for a quest.
   */
  async function restoreLastDiscussion(isUnexplained: boolean) {
    const { task_id, cast, attendants } = plan.continued
    if (task_id && !baseMeeting.discussion.value.length) {
      const task = await baseMeeting.loadDiscussion(task_id)
      if (!task) return
      applyQuest(task_id, recordOrEmpty(task.result))
      drawer.step = stepNumbers.meeting
    }
    // If `plan.met` names this discussion already, its `cast` is newer: a character may have been deleted since.
    if (plan.met.task_id !== task_id) plan.met = { task_id, cast }
    if (attendants.length) plan.attendants = attendants
    if (isUnexplained)
      showGlobalToast(task_id ? '这次会议没有成功，已恢复上次的讨论' : '这次会议没有成功，请重新开会')
  }

  /** Those who took part in the last discussion. A character who was deleted since is no longer in the cast. */
  const remainingAttendants = () =>
    plan.attendants.filter(({ id }) => plan.cast.some((member) => isSameId(member.id, id)))

  return reactive({
    baseMeeting,
    taskId: computed(() => String(baseMeeting.taskId.value)),
    running: computed(() => Boolean(baseMeeting.runningKind.value)),
    discussion: baseMeeting.discussion,
    cost: baseMeeting.cost,
    discussedSubject: computed(() => (baseMeeting.hasCharacterMessages.value ? plan.met.cast : '')),
    confirmRetry: () => baseMeeting.resumeOrConfirmRetry(showEarlierMeeting),
    start: (attendants: StoryCastMember[]) => start('opening', attendants),
    continueDiscussion: () => start('continuation', remainingAttendants()),
    isSearching,
    showLatest,
  }) as StoryMeeting
}
