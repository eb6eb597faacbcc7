import type { ApiReply, Id } from '@/api/records/reply'
import { acceptedByCode, dataOf, recordIn } from '@/api/replies'
import { type TaskCall } from '@/components/meeting/useMeetingTask'
import type { CreationContext } from './useCreationContext'

/** The service keeps a quest with the meeting that it was written from. */
export async function findQuest(
  task_id: Id,
  query: TaskCall,
  context: CreationContext,
): Promise<ApiReply | undefined> {
  const reply = await query({ task_id }).catch(() => null)
  if (!acceptedByCode(reply)) throw new Error('暂时无法确认任务目标是否已经写好，请稍后再试')
  const data = recordIn(dataOf(reply).result)
  if (!data.story_quest) return undefined
  // The balance that stands there is older than the quest.
  void context.load()
  return { code: 200, data: { ...data, word_count_remaining: undefined } }
}
