import { api } from '@/api'
import type { StoryQuest } from '@/api/records/world-story'
import { isSameId, listOrEmpty } from '@/api/replies'
import { requestQuest } from '@/components/world/creation/quest'
import { showGlobalToast } from '@/platform/dialogs'
import { mainFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { castKey, questIn, stepOf } from '../plan'

/** Of the meeting as it stands: each continuation needs a quest of its own. */
const hasQuest = ({ plan, meeting }: StoryDrawer) =>
  Boolean(plan.quest.story_quest.background) && isSameId(plan.quest.task_id, meeting.taskId)

/** Leads to the quest; it is written first where there is none. */
export async function viewStoryQuest(drawer: StoryDrawer) {
  const { plan, worldId, context } = drawer
  // An opened drawer shows the last meeting, also where others were chosen since: nobody pays for a quest without them.
  if (drawer.meeting.heldBy !== castKey(plan)) {
    showGlobalToast('出场角色已更改，请先重新开会')
    return void (drawer.step = stepOf.cast)
  }
  if (hasQuest(drawer)) return void (drawer.step = stepOf.quest)
  const task_id = drawer.meeting.taskId
  const wanted = { worldview_id: worldId, task_id, gender: plan.form.gender, ...mainFields(plan.cast) }
  const isWritten = await requestQuest(drawer, {
    kind: 'story_quest',
    task_id,
    query: api.queryMeetingTask,
    send: (paidRequest) => api.generateStoryQuest(wanted, paidRequest),
    applyResult(data) {
      plan.quest = questIn(task_id, data)
      context.updateCredits(data.word_count_remaining)
    },
  })
  if (isWritten && drawer.isOpen() && drawer.step === stepOf.meeting) drawer.step = stepOf.quest
}

/** The quest in one text, for a story that has nothing else to say about itself. */
export function buildStoryDescription(quest: StoryQuest) {
  const { background, direction, emotional_arc, opening_hook, key_nodes } = quest
  const nodes = listOrEmpty(key_nodes).map(({ name }) => name)
  return [background, direction, emotional_arc, opening_hook, nodes.filter(Boolean).join(' / ')]
    .filter(Boolean)
    .join('；')
}
