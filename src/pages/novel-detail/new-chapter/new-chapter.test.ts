import { expect, test, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { extractChapterTitle } from './outline-title'
import { emptyPlan } from './plan'
import { searchLines } from './search-lines'
import { staleChapterCount } from './stale-foreshadows'
import { useChapterCast } from './useChapterCast'

const savedCast = ref<{ protagonist: object[]; supporting: object[] }>({ protagonist: [], supporting: [] })
vi.mock('../workspace', () => ({ useWorkspace: () => ({ characters: { savedCast } }) }))

test.each([
  ['【章节标题：风起云涌】\n沈渡推门。', '风起云涌'],
  ['大纲\n章节标题:  \n ★风起云涌★\n沈渡推门。', '风起云涌'],
  ['【标题：风起】沈渡推门。', '风起'],
  ['第12章 风起云涌\n沈渡推门。', '风起云涌'],
  ['第十二章 风起\n沈渡推门。', '第十二章 风起'],
  ['第3章', ''],
  ['**无人应答的门**\n沈渡推门。', '无人应答的门'],
  ['  ', ''],
])('when the app looks for the title of a chapter in the outline %j, the result is %j', (outline, title) => {
  expect(extractChapterTitle(outline)).toBe(title)
})

test('searching the plot lines finds those that contain all typed words, in their texts or the name of their kind', () => {
  const line = (id: number, name: string, description = '') => ({ id, name, description })
  const lines = {
    main: [line(1, '归舟', '雨夜')],
    branch: [line(2, '七盏灯', '雨中的灯'), line(3, '旧账')],
    romance: [line(4, '玉佩', '雨停之后')],
    faction: [],
  }
  const found = (text: string) => searchLines(lines, text).map(({ line }) => line.id)
  expect(found('支线  雨')).toEqual([2])
  expect(found('雨')).toEqual([1, 2, 4])
  expect(found('  ')).toEqual([])
})

test.each([
  [
    'that was last continued in chapter 3 gets a warning that this was 6 chapters ago',
    { latest_progress_chapter: 3 },
    6,
  ],
  [
    'that was last continued in chapter 4 gets no warning, because that is only 5 chapters ago',
    { latest_progress_chapter: 4 },
    0,
  ],
  [
    'that was never continued after chapter 2 gets a warning that this was 7 chapters ago',
    { latest_progress_chapter: 0, appeared_chapter: 2 },
    7,
  ],
  ['that does not say in which chapter it appeared gets no warning', {}, 0],
])('when the user writes chapter 9, a foreshadowing %s', (_, foreshadow, chapters) => {
  expect(staleChapterCount(foreshadow, 9)).toBe(chapters)
})

test('a character that has to appear in the next chapter is chosen, even if the user has chosen others before', () => {
  const setRequired = (...requiredIds: number[]) =>
    (savedCast.value.supporting = [1, 2, 3, 4].map((id) => ({
      id,
      is_required_next_chapter: Number(requiredIds.includes(id)),
    })))
  setRequired(1, 2)
  const { selectedCharacterIds, toggleCharacter } = useChapterCast(reactive(emptyPlan()))
  expect(selectedCharacterIds.value).toEqual(['1', '2'])
  toggleCharacter('1')
  toggleCharacter('3')
  setRequired(1, 2, 4)
  expect(selectedCharacterIds.value).toEqual(['2', '3', '4'])
})
