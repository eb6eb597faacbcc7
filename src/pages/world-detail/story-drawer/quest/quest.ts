import { api } from '@/api'
import type { StoryQuest } from '@/api/records/world-story'
import { isSameId, listIn } from '@/api/replies'
import { findQuest } from '@/components/world/creation/find-quest'
import { request } from '@/components/world/creation/request'
import { mainFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { questIn, stepOf } from '../plan'

const price = 1500
const question = [
  '生成任务目标将扣除 1500 字包，是否继续？',
  '任务目标会根据当前全部会议讨论内容单独生成。',
].join('\n\n')

/** Of the meeting as it stands: each continuation needs a quest of its own. */
const hasQuest = ({ plan, meeting }: StoryDrawer) =>
  Boolean(plan.quest.story_quest.background) && isSameId(plan.quest.task_id, meeting.taskId)

/** Leads to the quest; it is written first where there is none. */
export async function viewStoryQuest(drawer: StoryDrawer) {
  if (hasQuest(drawer)) return void (drawer.step = stepOf.quest)
  const { plan, worldId, context } = drawer
  const task_id = drawer.meeting.taskId
  const wanted = { worldview_id: worldId, task_id, gender: plan.form.gender, ...mainFields(plan.cast) }
  const isWritten = await request(drawer, {
    run: 'quest',
    question,
    price,
    order: {
      kind: 'story_quest',
      subject: task_id,
      find: () => findQuest(task_id, api.queryMeetingTask, context),
    },
    send: (order) => api.generateStoryQuest(wanted, order),
    take(data) {
      plan.quest = questIn(task_id, data)
      context.noteWords(data.word_count_remaining)
    },
    refusedText: '生成任务目标失败',
  })
  if (isWritten && drawer.isOpen() && drawer.step === stepOf.meeting) drawer.step = stepOf.quest
}

/** The quest in one text, for a story that has nothing else to say about itself. */
export function buildStoryDescription(quest: StoryQuest) {
  const { background, direction, emotional_arc, opening_hook, key_nodes } = quest
  const nodes = listIn(key_nodes).map(({ name }) => name)
  return [background, direction, emotional_arc, opening_hook, nodes.filter(Boolean).join(' / ')]
    .filter(Boolean)
    .join('；')
}
