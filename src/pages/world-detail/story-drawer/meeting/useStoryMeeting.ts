import { computed, reactive, ref, toRef } from 'vue'
import { api } from '@/api'
import type { LatestMeeting, MeetingResult } from '@/api/records/meeting'
import type { StoryCastMember } from '@/api/records/world-story'
import { isHttpStatusText, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useMeeting, type DiscussionKind, type Refusal } from '@/components/meeting/useMeeting'
import { offerCredits } from '@/components/world/creation/useCreationContext'
import { showGlobalToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { idsOf, mainFields } from '../cast/members'
import type { StoryDrawer, StoryMeeting } from '../drawer'
import { castKey, questIn, stepOf } from '../plan'
import { seatingLines } from './waiting-lines'

const price = 2000
const [fewest, most] = [2, 10]
const tooFewWords = 402

/** What the characters say about the new story. Called with every opening of the drawer. */
export function useStoryMeeting(drawer: StoryDrawer): StoryMeeting {
  const { plan, context, worldId, isOpen } = drawer

  const talk = useMeeting({
    paidRequest: { kind: 'story_meeting', subject: worldId },
    calls: {
      start: (more, isWanted) =>
        api.startCharacterMeeting(
          {
            worldview_id: worldId,
            gender: plan.form.gender,
            appearing_character_ids: idsOf(plan.cast),
            attending_character_ids: idsOf(plan.attendants),
            ...mainFields(plan.cast),
            seed: Date.now(),
            ...more,
          },
          isWanted,
        ),
      query: api.queryMeetingTask,
      markTimeout: api.markMeetingTaskTimeout,
      markRead: api.markMeetingTaskRead,
      findLatest: () => api.getLatestMeetingTask({ worldview_id: worldId }),
    },
    isWanted: isOpen,
    opinion: toRef(plan, 'opinion'),
    waitingMessages: () => seatingLines(plan.attendants, plan.form.gender),
    onResult: ({ word_count_remaining }) => context.updateCredits(word_count_remaining),
    onFailed(message) {
      showGlobalToast(message)
      restoreContinued().catch(() => {})
    },
  })

  function tell(kind: DiscussionKind, { code, message }: Refusal) {
    if (kind === 'opening' || code === tooFewWords) drawer.step = stepOf.cast
    const fallback = `${code ? '' : '网络异常，'}创建会议任务失败，请稍后重试`
    void reportFailedRun({
      message: (!isHttpStatusText(message) && message) || fallback,
      isWanted: isOpen,
      showMessage(reason) {
        if (code === tooFewWords) return void offerCredits(`${message || '字包不足'}，是否跳转到会员页面？`)
        showGlobalToast(reason)
        if (code) void context.load()
      },
    })
  }

  async function start(kind: DiscussionKind) {
    if (!(await context.checkCredits(price))) return
    const count = plan.attendants.length
    if (count < fewest || count > most)
      return showGlobalToast(`参会角色数量必须在 2-10 个之间（当前 ${count} 个），请调整后再试`)
    drawer.step = stepOf.meeting
    const cast = castKey(plan)
    if (kind === 'continuation') plan.continued = { task_id: String(talk.taskId.value), cast }
    const refusal = await (drawer.meetingRequest = talk.begin(kind, cast))
    if (!isOpen()) return
    if (refusal) tell(kind, refusal)
    else plan.met = { task_id: String(talk.taskId.value), cast }
  }

  /** Who has met, and for whom the story is written, unless its author knows the meeting and has chosen since. */
  function takeCast(task_id: string, payload: NonNullable<LatestMeeting['payload']>) {
    const members = listOrEmpty<StoryCastMember>(payload.appearing_characters)
    const attendants = listOrEmpty<StoryCastMember>(payload.attending_characters)
    const told = members.length ? members : listOrEmpty<StoryCastMember>(payload.characters)
    const cast = told.length ? told : plan.cast
    if (attendants.length) plan.attendants = attendants
    else plan.attendants = cast.length <= most ? [...cast] : []
    if (plan.met.task_id === task_id) return
    if (payload.gender) plan.form.gender = Number(payload.gender) === 2 ? 2 : 1
    plan.cast = cast
    plan.met = { task_id, cast: castKey(plan) }
  }

  function takeQuest(task_id: string, result: MeetingResult) {
    if (result.story_quest) plan.quest = questIn(task_id, result)
  }

  const looking = ref(false)
  let isFound = false
  async function find() {
    if (isFound) return true
    looking.value = true
    isFound = await restore().then(
      () => true,
      () => false,
    )
    looking.value = false
    return isFound
  }

  /** The last one, or what was found of it. True where it goes on. */
  async function restore(found?: LatestMeeting) {
    await drawer.meetingRequest
    const task = await talk.restore(found)
    if (!task) return false
    // Whoever was chosen since then stays chosen.
    const task_id = String(task.task_id)
    if (!task.hasFailed || !plan.cast.length) takeCast(task_id, recordOrEmpty(task.payload))
    if (task.hasFailed) await restoreContinued()
    else {
      takeQuest(task_id, recordOrEmpty(task.result))
      drawer.step = stepOf.meeting
    }
    return !task.hasFailed
  }

  /** A continuation that has failed takes nothing from what was said before it. */
  async function restoreContinued() {
    if (talk.discussion.value.length) return
    const { task_id, cast } = plan.continued
    const task = task_id && cast === castKey(plan) ? await talk.restore(task_id) : undefined
    if (!task) return
    plan.met = { task_id, cast }
    takeQuest(task_id, recordOrEmpty(task.result))
    drawer.step = stepOf.meeting
  }

  return reactive({
    talk,
    taskId: computed(() => String(talk.taskId.value)),
    running: computed(() => Boolean(talk.running.value)),
    discussion: talk.discussion,
    cost: talk.cost,
    heldBy: computed(() => (talk.hasOpinions.value ? plan.met.cast : '')),
    confirmRetry: () => talk.confirmRetry(restore),
    start: () => start('opening'),
    goOn: () => start('continuation'),
    looking,
    find,
  }) as StoryMeeting
}
