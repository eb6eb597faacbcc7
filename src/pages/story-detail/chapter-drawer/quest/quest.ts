import { api } from '@/api'
import type { ChapterQuest } from '@/api/records/world-story'
import { parseList, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { requestQuest } from '@/components/world/creation/quest'
import { idOf, isMain } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { hasQuest, stepNumbers } from '../plan'

/**
 * Opens the step with the quest (what the new chapter is about). If there is none yet, AI writes it first, which
 * costs credits.
 */
export async function requestChapterQuest(drawer: ChapterDrawer) {
  const { plan, story } = drawer
  if (hasQuest(plan)) return void (drawer.step = stepNumbers.quest)
  const { task_id } = plan.meeting
  const requestBody = {
    story_id: story.id,
    worldview_id: story.worldview_id ?? 0,
    task_id,
    target_word_count: plan.form.words,
    gender: story.gender || 0,
    main_character_ids: drawer.appearingMembers.filter(isMain).map(idOf),
  }
  await requestQuest(drawer, {
    kind: 'chapter_quest',
    task_id,
    loadMeeting: api.queryChapterMeetingTask,
    send(paidRequest) {
      drawer.step = stepNumbers.quest
      return api.generateWorldChapterQuest(requestBody, paidRequest)
    },
    applyResult({ story_quest }) {
      plan.quest = { task_id, story_quest: recordOrEmpty(story_quest) }
      if (drawer.step === stepNumbers.meeting) drawer.step = stepNumbers.quest
    },
    noReplyText: '生成任务目标失败',
  })
}

const textOf = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

/**
 * Returns the crises that may happen in the new chapter, as texts. The service may send a list or a single crisis,
 * each as a text or as a record.
 */
export const crisesIn = ({ crisis_points }: ChapterQuest): string[] =>
  (parseList(crisis_points) ?? [crisis_points].filter(Boolean)).map(
    (crisis) => crisis.description || crisis.desc || crisis.crisis_type || textOf(crisis),
  )

export const keyEventsIn = ({ key_nodes }: ChapterQuest): { name?: string; desc?: string }[] =>
  listOrEmpty(key_nodes).map((node) =>
    typeof node === 'object'
      ? { name: node.name, desc: node.description || node.desc }
      : { name: String(node) },
  )
