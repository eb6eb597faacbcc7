import { ok, required, type Endpoint } from '../../core/call.ts'
import { addRow } from '../../core/rows.ts'
import type { MeetingRow, WorldChapterRow } from '../rows.ts'
import { composeQuest } from '../seed/story-ideas.ts'
import { pollMeeting, meetings, startMeeting } from './meetings.ts'
import { chaptersOf, ownStoryOf } from './stories.ts'

const statusNames: Record<MeetingRow['status'], string> = { 1: 'processing', 2: 'success', 3: 'failed' }

/**
 * The actions that create the next chapter of a story. First its characters discuss the chapter in a meeting. Then AI
 * writes the quest (what the chapter is about), and the chapter is added.
 */
export const chapterCreation: Endpoint = {
  start_chapter_meeting: (call) => ok(startMeeting(call, ownStoryOf(call, call.body.story_id).id)),
  query_chapter_meeting_task: (call) => {
    const { status, result, error_msg } = pollMeeting(call)
    return ok({ status: statusNames[status], result, error_msg })
  },
  mark_chapter_meeting_read: meetings.mark_meeting_task_read,
  mark_chapter_meeting_timeout: meetings.mark_meeting_task_timeout,

  generate_chapter_quest: (call) => {
    const { store, body } = call
    const { worldview_id, main_character_ids, gender } = ownStoryOf(call, body.story_id)
    required(body.task_id, '请先完成角色会议')
    const hero = store.ocCharacters[main_character_ids[0]]?.name ?? '守灯人'
    const { crisis, ...quest } = composeQuest(hero, store.worlds[worldview_id].name, gender === 2)
    const story_quest = { ...quest, crisis_points: crisis }
    // The quest is stored with the meeting. A user who opens this meeting again then finds the quest, too.
    Object.assign(store.meetings[String(body.task_id)]?.result ?? {}, { story_quest })
    return ok({ story_quest })
  },

  create_chapter: (call) => {
    const { store, body } = call
    const story = ownStoryOf(call, body.story_id)
    const { id } = addRow<WorldChapterRow>(store.worldChapters, {
      story_id: story.id,
      title: required(body.title, '请输入章节标题').trim(),
      chapter_no: chaptersOf(call, story.id).length + 1,
      audit_status: '',
      status: 'draft',
      is_locked: 0,
      has_published_comic: false,
      actual_word_count: 0,
      target_word_count: Number(body.target_word_count),
    })
    story.chapter_count++
    return ok({ chapter_id: id }, '章节创建成功')
  },
}
