import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { StillWanted } from '@/api/quote'
import type { ApiReply } from '@/api/records/reply'
import { acceptedByCode, recordIn } from '@/api/replies'
import { dataOf } from '@/components/meeting/useMeetingTask'
import { mainFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'

/** The meeting whose quest was asked for without an answer. It may have been written, and paid for. */
let unanswered = ''

/** The service keeps a quest with its meeting. */
async function findQuest(task_id: string, { context }: StoryDrawer): Promise<ApiReply | undefined> {
  const reply = await api.queryMeetingTask({ task_id }).catch(() => null)
  if (!acceptedByCode(reply)) return { code: 0, msg: '暂时无法确认任务目标是否已经写好，请稍后再试' }
  const data = recordIn(dataOf(reply).result)
  if (!data.story_quest) return undefined
  // The balance that stands there is older than the quest.
  void context.load()
  return { code: 200, data: { ...data, word_count_remaining: undefined } }
}

/** One that was written already is found instead of being paid for again. */
export async function askForQuest(drawer: StoryDrawer, isWanted: StillWanted): Promise<ApiReply> {
  const { worldId, plan, meeting } = drawer
  const task_id = meeting.taskId
  const found = unanswered === task_id && (await findQuest(task_id, drawer))
  if (found) return found
  const wanted = { worldview_id: worldId, task_id, gender: plan.form.gender, ...mainFields(plan.cast) }
  const reply = await api.generateStoryQuest(wanted, isWanted).catch((failure) => failure)
  if (!isUnanswered(reply)) return reply
  unanswered = task_id
  return (await findQuest(task_id, drawer)) ?? reply
}
