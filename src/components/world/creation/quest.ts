import type { MeetingTask, QuestReply } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, recordOrEmpty } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import type { TaskCall } from '@/components/meeting/useMeetingTask'
import { runCreationRequest, type CreationDrawer, type CreationRequest } from './request'

const price = 1500
const question = [
  '生成任务目标将扣除 1500 字包，是否继续？',
  '任务目标会根据当前全部会议讨论内容单独生成。',
].join('\n\n')

interface QuestRequest extends Pick<
  CreationRequest<'quest', QuestReply>,
  'send' | 'applyResult' | 'failedText'
> {
  /** Of the order, as the device remembers it. */
  kind: string
  /** The meeting that the quest is written from, and how it is asked for. */
  task_id: Id
  query: TaskCall<MeetingTask>
}

/** Resolves with whether the quest has come. */
export const requestQuest = (
  place: CreationDrawer<'quest'>,
  { kind, task_id, query, ...wanted }: QuestRequest,
) =>
  runCreationRequest(place, {
    run: 'quest',
    question,
    price,
    paidRequest: { kind, subject: task_id, findResult: () => findQuest(place, task_id, query), isSlow: true },
    refusedText: '生成任务目标失败',
    ...wanted,
  })

/** The service keeps a quest with the meeting that it was written from. */
async function findQuest(
  { context }: CreationDrawer<'quest'>,
  task_id: Id,
  query: TaskCall<MeetingTask>,
): Promise<ApiReply<QuestReply> | undefined> {
  const reply = await query({ task_id }).catch(() => null)
  if (!hasSuccessCode(reply))
    throw createApiError({ message: '暂时无法确认任务目标是否已经写好，请稍后再试', isReplyLost: true })
  const data = recordOrEmpty(replyData(reply).result)
  if (!data.story_quest) return undefined
  // The balance that stands there is older than the quest.
  void context.load()
  return { code: 200, data: { ...data, word_count_remaining: undefined } }
}
