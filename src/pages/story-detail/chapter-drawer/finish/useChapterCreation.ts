import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { StoryChapter } from '@/api/records/world-story'
import { hasSuccessCode, numberOrZero } from '@/api/replies'
import { runCreationRequest } from '@/components/world/creation/request'
import { createOnceSender } from '@/composables/send-once'
import { findLastChapter } from '../../chapters/last-chapter'
import { idsAsJson, isMain } from '../cast/members'
import type { ChapterDrawer } from '../drawer'

const requestBody = ({ plan, story, appearingMembers, attendingMembers }: ChapterDrawer) => ({
  task_id: plan.meeting.task_id,
  story_id: story.id,
  target_word_count: plan.form.words,
  appearing_character_ids: idsAsJson(appearingMembers),
  attending_character_ids: idsAsJson(attendingMembers),
  main_character_ids: idsAsJson(appearingMembers.filter(isMain)),
  objectives_json: JSON.stringify(plan.quest.story_quest),
  discussion_json: JSON.stringify(plan.meeting.discussion),
  title: plan.form.title.trim(),
})

/**
 * Returns a function that creates the chapter from the plan. After a lost reply it finds the new chapter instead of
 * creating it twice.
 */
export function useChapterCreation(drawer: ChapterDrawer) {
  const { plan, story, lastChapter } = drawer

  const create = createOnceSender<ReturnType<typeof requestBody>, StoryChapter, { chapter_id?: Id; id?: Id }>(
    {
      send: api.createWorldChapter,
      existingRows: () => (lastChapter ? [lastChapter] : []),
      async loadRows() {
        const last = await findLastChapter(story.id, numberOrZero(story.chapter_count))
        return { code: 200, data: last ? [last] : [] }
      },
      // The reply to a creation may be lost. A retry then first looks for a chapter that was not there before. Only the
      // author can add chapters, so the lost request must have created it, whatever its title is now.
      isCreatedFrom: () => true,
      retryKey: () => story.id,
      confirmsCreation: hasSuccessCode,
      pending: plan.unanswered,
      storePending: (unanswered) => (plan.unanswered = unanswered),
    },
  )

  return () =>
    runCreationRequest(drawer, {
      requestName: 'creation',
      send: () => create(requestBody(drawer)),
      applyResult: ({ chapter_id, id }) => drawer.finish(chapter_id || id),
      refusedText: '创建章节失败',
      noReplyText: '生成失败，请重试',
    })
}
