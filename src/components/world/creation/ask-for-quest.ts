import type { StillWanted } from '@/api/quote'
import type { ApiReply, Id } from '@/api/records/reply'
import { acceptedByCode, recordIn } from '@/api/replies'
import { dataOf, type TaskCall } from '@/components/meeting/useMeetingTask'
import { askOnce } from '@/composables/ask-once'
import type { CreationContext } from './useCreationContext'

interface QuestRequest {
  /** The meeting that it is written from. */
  task_id: Id
  isWanted: StillWanted
  ask: (order: StillWanted) => Promise<ApiReply>
  /** The service keeps a quest with its meeting. */
  query: TaskCall
  context: CreationContext
}

async function findQuest({ task_id, query, context }: QuestRequest): Promise<ApiReply | undefined> {
  const reply = await query({ task_id }).catch(() => null)
  if (!acceptedByCode(reply)) throw new Error('暂时无法确认任务目标是否已经写好，请稍后再试')
  const data = recordIn(dataOf(reply).result)
  if (!data.story_quest) return undefined
  // The balance that stands there is older than the quest.
  void context.load()
  return { code: 200, data: { ...data, word_count_remaining: undefined } }
}

/** One that was written already is found instead of being paid for again. */
export const askForQuest = (wanted: QuestRequest): Promise<ApiReply> =>
  askOnce({ ...wanted, kind: 'quest', subject: wanted.task_id, find: () => findQuest(wanted) })
