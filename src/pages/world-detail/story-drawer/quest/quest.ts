import { api } from '@/api'
import type { StoryQuest } from '@/api/records/world-story'
import { isSameId, listOrEmpty, recordOrEmpty, replyData } from '@/api/replies'
import { withoutLoginPage } from '@/api/service-client'
import { requestQuest } from '@/components/world/creation/quest'
import { showGlobalToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { mainCharacterFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { meetingSubject, parseQuest, stepNumbers } from '../plan'

/**
 * Whether AI has already written the quest (what the new story is about) from the characters' latest discussion. If
 * the user lets the characters discuss further, a new quest is needed.
 */
export const hasQuest = ({ plan, meeting }: StoryDrawer) =>
  Boolean(plan.quest.story_quest.background) && isSameId(plan.quest.task_id, meeting.taskId)

/**
 * The user may have changed the characters after their discussion. Those who are new would be missing if this discussion
 * went on, and in a quest that is written from it. So do not charge the user for either: go back to the step that starts
 * a new meeting. Returns false if nothing has changed.
 */
export function leaveOutdatedMeeting(drawer: StoryDrawer) {
  const { baseMeeting, discussedSubject } = drawer.meeting
  if (!baseMeeting.hasCharacterMessages.value || discussedSubject === meetingSubject(drawer.plan))
    return false
  showGlobalToast('出场角色已更改，请先重新开会')
  drawer.step = stepNumbers.cast
  return true
}

/**
 * Call this when the user returns to the page. They may have paid for the quest on another device, and would have to pay
 * for it again here.
 */
export async function loadQuestAfterReturn(drawer: StoryDrawer) {
  const task_id = drawer.meeting.taskId
  if (!hasLoginToken() || !task_id || drawer.meeting.running || hasQuest(drawer)) return
  const meeting = await withoutLoginPage(() => api.queryMeetingTask({ task_id })).catch(() => null)
  const result = recordOrEmpty(replyData(meeting).result)
  if (result.story_quest && drawer.meeting.taskId === task_id && !hasQuest(drawer))
    drawer.plan.quest = parseQuest(task_id, result)
}

/**
 * Opens the step with the quest. If AI has not written a quest from the characters' latest discussion yet, it does so
 * now, which costs credits.
 */
export async function viewStoryQuest(drawer: StoryDrawer) {
  const { plan, worldId, context } = drawer
  if (leaveOutdatedMeeting(drawer)) return
  if (hasQuest(drawer)) return void (drawer.step = stepNumbers.quest)
  const task_id = drawer.meeting.taskId
  const requestBody = {
    worldview_id: worldId,
    task_id,
    gender: plan.form.gender,
    ...mainCharacterFields(plan.cast),
  }
  const isWritten = await requestQuest(drawer, {
    kind: 'story_quest',
    task_id,
    loadMeeting: api.queryMeetingTask,
    send: (paidRequest) => api.generateStoryQuest(requestBody, paidRequest),
    applyResult(data) {
      plan.quest = parseQuest(task_id, data)
      context.updateCredits(data.word_count_remaining)
    },
  })
  if (isWritten && drawer.isOpen() && drawer.step === stepNumbers.meeting) drawer.step = stepNumbers.quest
}

/** Joins the parts of a quest to a description of the story. Empty parts are left out. */
export function buildStoryDescription(quest: StoryQuest) {
  const { background, direction, emotional_arc, opening_hook, key_nodes } = quest
  const nodes = listOrEmpty(key_nodes).map(({ name }) => name)
  return [background, direction, emotional_arc, opening_hook, nodes.filter(Boolean).join(' / ')]
    .filter(Boolean)
    .join('；')
}
