import { Refusal, type Call } from '../core/call.ts'
import { daysAgo, timeText } from '../core/times.ts'
import { countWords } from '../core/words.ts'
import { beginVersion, versionsOf } from '../novels/versions.ts'
import { ownStoryOf, storyOf } from './answers/stories.ts'
import type { WorldChapterRow, WorldChapterTextRow } from './rows.ts'
import { chapterFindings } from './seed/chapter-findings.ts'
import { composeChapter, storedChapter } from './seed/chapter-prose.ts'

function chapterOf({ store }: Call, id: unknown) {
  const chapter = store.worldChapters[String(id)]
  if (!chapter) throw new Refusal('章节不存在或已被删除', 404)
  return chapter
}

/** Returns a chapter that the user may read. Only the author of the story can read drafts. */
export function readableChapterOf(call: Call, id: unknown) {
  const chapter = chapterOf(call, id)
  const story = storyOf(call, chapter.story_id)
  if (chapter.status === 'draft' && story.user_id !== call.user.id) throw new Refusal('这一章还没有公开', 403)
  return chapter
}

export function ownChapterOf(call: Call, id: unknown) {
  const chapter = chapterOf(call, id)
  ownStoryOf(call, chapter.story_id)
  return chapter
}

export const isLocked = ({ is_locked, audit_status }: WorldChapterRow) =>
  Boolean(is_locked) || ['pending', 'approved'].includes(audit_status)

export function editableChapterOf(call: Call, id: unknown) {
  const chapter = ownChapterOf(call, id)
  if (isLocked(chapter)) throw new Refusal('该章节正在审核中或已发布，不能修改', 403)
  return chapter
}

export const scopeOf = ({ id }: WorldChapterRow) => `world:${id}` as const

export function castOf({ store }: Call, { story_id }: WorldChapterRow) {
  const { main_character_ids, supporting_character_ids } = store.worldStories[story_id]
  return [...main_character_ids, ...supporting_character_ids].flatMap((id) => store.ocCharacters[id] ?? [])
}

const membersOf = (call: Call, chapter: WorldChapterRow) =>
  castOf(call, chapter).map(({ id, name }) => ({ character_id: id, name }))

function peopleOf(call: Call, chapter: WorldChapterRow) {
  const [hero, friend = hero] = castOf(call, chapter).map(({ name }) => name)
  return { hero: hero ?? '守灯人', friend: friend ?? '船家' }
}

export const findingsOf = (call: Call, chapter: WorldChapterRow) =>
  chapterFindings(membersOf(call, chapter), chapter.chapter_no)

/** Writes a new text for the chapter. The text differs from the versions that are already stored. */
export function composeVersion(call: Call, chapter: WorldChapterRow) {
  const turn = chapter.id + versionsOf(call.store, scopeOf(chapter)).length + 5
  return composeChapter(chapter.target_word_count, turn, peopleOf(call, chapter))
}

/** Returns the text of a chapter from the demo data, and adds two versions to its history. */
function seedText(call: Call, chapter: WorldChapterRow): Partial<WorldChapterTextRow> {
  const content_text = storedChapter(chapter.id, peopleOf(call, chapter))
  const intelligence = findingsOf(call, chapter)
  for (const [content, days] of [
    [composeVersion(call, chapter), 3],
    [content_text, 2],
  ] as const)
    beginVersion(call.store, scopeOf(chapter), {
      created_at: daysAgo(days),
      intelligence,
      final_word_cost: countWords(content),
    })(content)
  return {
    content_text,
    intelligence_json: JSON.stringify(intelligence),
    final_word_cost: chapter.actual_word_count,
    updated_at: daysAgo(1),
  }
}

/** Returns the stored text of a chapter. The texts of the demo data are only created when they are first needed. */
export function textOf(call: Call, chapter: WorldChapterRow): WorldChapterTextRow {
  const { hero, friend } = peopleOf(call, chapter)
  return (call.store.worldChapterTexts[chapter.id] ??= {
    content_text: '',
    outline: `${hero}发现北岸的灯少了一盏，${friend}却说从来只有七盏。两人循着灯册上新添的一行字过江，在听雨楼等到了本不该来的人。`,
    intelligence_json: '',
    final_word_cost: 0,
    updated_at: timeText(),
    ...(chapter.actual_word_count > 0 && seedText(call, chapter)),
  })
}
