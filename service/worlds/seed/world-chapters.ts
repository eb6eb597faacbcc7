import { characterNames } from '../../characters/seed/characters.ts'
import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { splitAtSpaces, pick } from '../../core/seeding.ts'
import { countWords } from '../../core/words.ts'
import type { WorldChapterRow, WorldStoryRow } from '../rows.ts'
import { storedChapter } from './chapter-prose.ts'

const titles = splitAtSpaces(`
  潮水退得太早 谁动了灯芯 船家的三枚铜钱 账本第一页 雨落之前 对岸有人应了一声 半张地图 不肯坐下的客人 旧信新封
  钥匙不是丢了 三更以后 他认得那朵花 沉默的证人 石阶尽头 欠一盏灯 风从北边来 第九下钟声 没有影子的人 把刀放下
  桥只通到今夜 名字被水浸过 归舟不渡 两个人的谎 灯下见 天亮以前 窄路上只有去的脚印 门里坐着写信的人 还灯
  雪停了 最后一笔账`)

/** The states of the first six chapters of a story. From the seventh chapter on, they repeat. */
const states = [
  { audit_status: 'approved', status: 'published' },
  { audit_status: 'approved', status: 'published' },
  { audit_status: 'approved', status: 'published', has_published_comic: true },
  { audit_status: 'pending', is_locked: 1 },
  { audit_status: 'rejected' },
  {},
] as const

/** The id of a story whose last chapter has no text yet. The app adds no further chapter to such a story. */
const storyWithEmptyChapter = 40

const isEmptyChapter = ({ id, chapter_count }: WorldStoryRow, chapterIndex: number) =>
  id === storyWithEmptyChapter && chapterIndex === chapter_count - 1

function wordsIn(chapter: number, { main_character_ids }: WorldStoryRow) {
  const [hero, friend] = main_character_ids.map((id) => characterNames[id - 1])
  return countWords(storedChapter(chapter, { hero, friend }))
}

export function seedWorldChapters(stories: Table<WorldStoryRow>) {
  const chapters = rowsOf(stories).flatMap((story) =>
    Array.from({ length: story.chapter_count }, (_, chapterIndex) => ({ story, chapterIndex })),
  )
  return tableOf(
    chapters.map(({ story, chapterIndex }, index): WorldChapterRow => ({
      id: index + 1,
      story_id: story.id,
      title: pick(titles, story.id * 3 + chapterIndex),
      chapter_no: chapterIndex + 1,
      audit_status: '',
      status: 'draft',
      is_locked: 0,
      has_published_comic: false,
      actual_word_count: isEmptyChapter(story, chapterIndex) ? 0 : wordsIn(index + 1, story),
      target_word_count: 3000,
      ...(isEmptyChapter(story, chapterIndex) ? {} : pick(states, chapterIndex)),
    })),
  )
}
