import type { MeetingTask, QuestReply } from '@/api/records/meeting'
import type { ApiReply, Id } from '@/api/records/reply'
import { hasSuccessCode, replyData, recordOrEmpty } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import type { TaskCall } from '@/components/meeting/useTaskWatcher'
import { runCreationRequest, type CreationDrawer, type CreationRequest } from './request'

const price = 1500
const priceQuestion = [
  '生成任务目标将扣除 1500 字包，是否继续？',
  '任务目标会根据当前全部会议讨论内容单独生成。',
].join('\n\n')

interface QuestRequest extends Pick<
  CreationRequest<'quest', QuestReply>,
  'send' | 'applyResult' | 'noReplyText'
> {
  /** The `kind` under which the device remembers the paid request until its reply arrives, such as `story_quest`. */
  kind: string
  /** The id of the meeting in which the characters have discussed the new story or chapter. */
  task_id: Id
  /** Loads the meeting (the characters' discussion), including its quest if there is one. */
  loadMeeting: TaskCall<MeetingTask>
}

/**
 * Lets AI write the quest (任务目标), which says what a new story or chapter is about. AI bases it on an earlier meeting,
 * in which the fictional characters have discussed the story. Resolves with true if there is a quest.
 */
export const requestQuest = (
  drawer: CreationDrawer<'quest'>,
  { kind, task_id, loadMeeting, ...options }: QuestRequest,
) =>
  runCreationRequest(drawer, {
    requestName: 'quest',
    question: priceQuestion,
    price,
    paidRequestOptions: {
      kind,
      subject: task_id,
      findResult: () => findQuest(drawer, task_id, loadMeeting),
      isSlow: true,
    },
    refusedText: '生成任务目标失败',
    ...options,
  })

/**
 * Called if the reply with the quest was lost. The service stores each quest in the meeting, so the meeting is loaded
 * to look for it.
 */
async function findQuest(
  { context }: CreationDrawer<'quest'>,
  task_id: Id,
  loadMeeting: TaskCall<MeetingTask>,
): Promise<ApiReply<QuestReply> | undefined> {
  const reply = await loadMeeting({ task_id }).catch(() => null)
  if (!hasSuccessCode(reply))
    throw createApiError({ message: '暂时无法确认任务目标是否已经写好，请稍后再试', isReplyLost: true })
  const data = recordOrEmpty(replyData(reply).result)
  if (!data.story_quest) return undefined
  // AI has written the quest, and the user has paid for it. The balance in this reply may be from before the payment,
  // so the current balance is loaded.
  void context.load()
  return { code: 200, data: { ...data, word_count_remaining: undefined } }
}
