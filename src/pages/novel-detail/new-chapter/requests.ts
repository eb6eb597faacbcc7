import type { NovelCharacter } from '@/api/records/character'
import type { Id } from '@/api/records/reply'
import { includesId } from '@/api/replies'
import type { ChapterPlan } from './plan'

const toFlag = (value: boolean) => (value ? 1 : 0)

/**
 * The request for the outline of a chapter. The AI writes it from the plot lines and the expected plot alone. The
 * chosen characters and foreshadows (伏笔, hints that a later chapter resolves) are only sent when the chapter is
 * created, with `chapterRequest`.
 */
export const outlineRequest = (novel_id: string, { words, lineIds, wish }: ChapterPlan) => ({
  novel_id,
  max_words: Number(words),
  timeline_ids: lineIds,
  characters: { selected: [], list: [], allowAdd: true, allowRemove: true, conflict: wish },
})

export const chapterRequest = (
  novel_id: string,
  plan: ChapterPlan,
  characterIds: string[],
  people: NovelCharacter[],
) => ({
  novel_id,
  chapter_title: plan.title,
  chapter_outline: plan.outline,
  max_words: Number(plan.words),
  timeline_ids: plan.lineIds,
  expected_plot: plan.wish,
  characters: {
    selected: characterIds,
    list: people.filter(({ id }) => id !== null && includesId(characterIds, id)),
    allowAdd: toFlag(plan.allowAddCharacters),
    allowRemove: toFlag(plan.allowRemoveCharacters),
    conflict: '',
  },
  foreshadows: { autoSelect: toFlag(plan.autoSelectForeshadows), selected: plan.foreshadowIds },
})

/** The request that creates an empty chapter, for users who write it without AI. */
export const emptyChapterRequest = (novel_id: string) => ({
  novel_id,
  chapter_title: '未命名章节',
  chapter_outline: '',
  max_words: 2000,
  timeline_ids: [] as Id[],
  expected_plot: '',
  characters: { selected: [], list: [], allowAdd: 1, allowRemove: 1, conflict: '' },
  foreshadows: { autoSelect: 1, selected: [] },
})
