import { api } from '@/api'
import type { ChapterQuest } from '@/api/records/world-story'
import { findList, listIn, recordIn } from '@/api/replies'
import { findQuest } from '@/components/world/creation/find-quest'
import { request } from '@/components/world/creation/request'
import { idOf, isMain } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { hasQuest, stepOf } from '../plan'

const price = 1500
const question = [
  '生成任务目标将扣除 1500 字包，是否继续？',
  '任务目标会根据当前全部会议讨论内容单独生成。',
].join('\n\n')

/** Leads to the quest; it is written first where there is none. */
export async function viewQuest(drawer: ChapterDrawer) {
  const { plan, story, context } = drawer
  if (hasQuest(plan)) return void (drawer.step = stepOf.quest)
  const { task_id } = plan.meeting
  const wanted = {
    story_id: story.id,
    worldview_id: story.worldview_id ?? 0,
    task_id,
    target_word_count: plan.form.words,
    gender: story.gender || 0,
    main_character_ids: drawer.appearing.filter(isMain).map(idOf),
  }
  await request(drawer, {
    run: 'quest',
    question,
    price,
    order: {
      kind: 'chapter_quest',
      subject: task_id,
      find: () => findQuest(task_id, api.queryChapterMeetingTask, context),
    },
    send(order) {
      drawer.step = stepOf.quest
      return api.generateWorldChapterQuest(wanted, order)
    },
    take({ story_quest }) {
      plan.quest = { task_id, story_quest: recordIn(story_quest) }
      if (drawer.step === stepOf.meeting) drawer.step = stepOf.quest
    },
    refusedText: '生成任务目标失败',
    failedText: '生成任务目标失败',
  })
}

const textOf = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))

/** Each may be a text or say in different places what it is; one alone needs no list. */
export const crisesIn = ({ crisis_points }: ChapterQuest): string[] =>
  (findList(crisis_points) ?? [crisis_points].filter(Boolean)).map(
    (crisis) => crisis.description || crisis.desc || crisis.crisis_type || textOf(crisis),
  )

export const nodesIn = ({ key_nodes }: ChapterQuest): { name?: string; desc?: string }[] =>
  listIn(key_nodes).map((node) =>
    typeof node === 'object'
      ? { name: node.name, desc: node.description || node.desc }
      : { name: String(node) },
  )
