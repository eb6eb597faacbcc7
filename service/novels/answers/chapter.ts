import type { ChapterIntel } from '../../../src/api/records/chapter-intel.ts'
import { ok, Refusal, required, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { slowDownload } from '../../core/downloads.ts'
import { composeProse } from '../../core/prose.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { streamReply, thinkingPause, contentEvents, type StreamPiece } from '../../core/streams.ts'
import { countWords } from '../../core/words.ts'
import { newChapter } from '../chapters.ts'
import { applyForeshadows } from '../foreshadows.ts'
import { chapterOf, novelOf } from '../owned.ts'
import type { ChapterRow } from '../rows.ts'
import { findingsOf } from '../seed/findings.ts'
import { peopleOf } from '../seed/novels.ts'
import { beginVersion, versionsOf } from '../versions.ts'

const chaptersOf = (store: Store, novelId: number) =>
  rowsOf(store.chapters).filter((chapter) => chapter.novel_id === novelId)

export const chapter: Endpoint = {
  list: (call) => {
    const novel = novelOf(call, call.query.novel_id)
    return ok(chaptersOf(call.store, novel.id).map(chapterListEntry))
  },

  detail: (call) => ok(chapterOf(call, call.query.id)),

  create: (call) => {
    const { store, body } = call
    const novel = novelOf(call, body.novel_id)
    const numbers = chaptersOf(store, novel.id).map((chapter) => chapter.chapter_num)
    const max_words = Number(body.max_words) || 2500
    const created = newChapter({
      novel_id: novel.id,
      chapter_num: Number(body.chapter_num) || Math.max(0, ...numbers) + 1,
      chapter_title: required(body.chapter_title, '请输入章节标题'),
      content: String(body.content ?? ''),
      chapter_outline: String(body.chapter_outline ?? ''),
      target_words: max_words,
      max_words,
      timeline_ids: JSON.stringify(body.timeline_ids ?? []),
    })
    return ok({ id: addRow(store.chapters, created).id }, '创建成功')
  },

  save_content: (call) => {
    const { store, body } = call
    const chapter = chapterOf(call, body.chapter_id ?? body.id)
    if (typeof body.content !== 'string') throw new Refusal('缺少正文')
    chapter.content = body.content
    if (body.chapter_num) chapter.chapter_num = Number(body.chapter_num)
    if (body.chapter_title) chapter.chapter_title = String(body.chapter_title)
    chapter.word_count = countWords(body.content)
    const { character_result, foreshadow_result, plot_line_result }: Partial<ChapterIntel> = body
    if (character_result) chapter.final_characters_data = JSON.stringify(character_result)
    if (plot_line_result) chapter.plot_line_result = JSON.stringify(plot_line_result)
    if (foreshadow_result) {
      chapter.foreshadow_result = JSON.stringify(foreshadow_result)
      applyForeshadows(store, chapter, foreshadow_result)
    }
    return ok(undefined, '保存成功')
  },

  update_title: (call) => {
    const chapter = chapterOf(call, call.body.chapter_id)
    chapter.chapter_title = required(call.body.chapter_title, '章节标题不能为空')
    return ok(undefined, '保存成功')
  },

  update_outline: (call) => {
    const { body } = call
    const chapter = chapterOf(call, body.chapter_id)
    chapter.chapter_outline = required(body.chapter_outline, '章节大纲不能为空')
    if (body.chapter_title) chapter.chapter_title = String(body.chapter_title)
    chapter.max_words = chapter.target_words = Number(body.max_words) || chapter.max_words
    return ok(undefined, '章节信息更新成功')
  },

  delete: (call) => {
    delete call.store.chapters[chapterOf(call, call.body.chapter_id).id]
    return ok(undefined, '删除成功')
  },

  generate_chapter_stream: (call) => {
    const novel = novelOf(call, call.body.novel_id)
    const { hero, friend } = peopleOf(novel.id)
    const number = chaptersOf(call.store, novel.id).length + 1
    const outline =
      `第${number}章 无人应答的门\n\n` +
      `${hero}循着铜钱上的缺口找到城北的铁匠铺，铺门从里面闩着，却没有人应声。${friend}在后院发现一只尚有余温的茶盏。\n\n` +
      '两人争执是否报官，门外响起第三个人的脚步声。章末，闩着的门自己开了。'
    return streamReply(call, [thinkingPause(call), ...contentEvents(outline), { done: true }])
  },

  generate_content_stream: (call) => {
    if (!call.body.chapter_id) return streamReply(call, writeNewText(call))
    const chapter = chapterOf(call, call.body.chapter_id)
    return streamReply(
      call,
      call.body.extract_mode ? extractIntel(call, chapter) : writeVersion(call, chapter),
    )
  },

  generate_short_story_stream: (call) => {
    return streamReply(call, writeStory(call, novelOf(call, call.body.novel_id).id))
  },

  export_txt: (call) => {
    const novel = novelOf(call, call.query.novel_id)
    const chapters = chaptersOf(call.store, novel.id).map(
      ({ chapter_num, chapter_title, content }) => `第${chapter_num}章 ${chapter_title}\n\n${content}`,
    )
    const text = [`《${novel.title}》`, `作者：${novel.author_name}`, ...chapters].join('\n\n\n')
    const reply = slowDownload(call, 'text/plain; charset=utf-8', new TextEncoder().encode(text))
    reply.headers.set(
      'Content-Disposition',
      `attachment; filename*=UTF-8''${encodeURIComponent(novel.title)}.txt`,
    )
    return reply
  },
}

/** Returns a chapter as lists show it, without its long texts. */
const chapterListEntry = ({
  id,
  novel_id,
  chapter_num,
  chapter_title,
  word_count,
  volume_id,
}: ChapterRow) => ({
  id,
  novel_id,
  chapter_num,
  chapter_title,
  word_count,
  volume_id,
})

/** Writes a text from a title or a prompt, without storing it. The chapter need not exist yet. */
function* writeNewText(call: Call): Generator<StreamPiece> {
  const { novel_id, prompt, chapter_title } = call.body
  const novel = novel_id ? novelOf(call, novel_id).id : 0
  required(prompt || chapter_title, '请输入章节标题')
  const content = composeProse(800, novel, peopleOf(novel))
  yield* contentEvents(content, call.store.stream.step)
  yield { done: true, content, word_count: countWords(content) }
}

/** Writes a new version of a chapter. The version is stored even if the connection breaks meanwhile. */
async function* writeVersion({ store }: Call, chapter: ChapterRow): AsyncGenerator<StreamPiece> {
  const scope = `chapter:${chapter.id}` as const
  const turn = versionsOf(store, scope).length + chapter.id + 3
  const people = peopleOf(chapter.novel_id)
  const intel = findingsOf(people, chapter.chapter_num)
  const finish = beginVersion(store, scope, { chapter_intel: intel })
  yield thinkingPause({ store })
  const text = composeProse(chapter.max_words, turn, people)
  yield* contentEvents(text, store.stream.step)
  yield { done: true, content: text, formatted_content: text, word_count: finish(text), ...intel }
}

/** Writes a whole short story and stores it as a new version. */
async function* writeStory({ store, body }: Call, novel: number): AsyncGenerator<StreamPiece> {
  const scope = `short:${novel}` as const
  const turn = versionsOf(store, scope).length + novel
  const finish = beginVersion(store, scope)
  yield thinkingPause({ store })
  const text = composeProse(Math.min(Number(body.target_words) || 3000, 6000), turn, peopleOf(novel))
  for (const { content } of contentEvents(text, 16)) yield { chunk: content }
  yield { ai_evaluation: '节奏克制，结尾留有余味；中段的对话可以再短一些。' }
  yield { status: 'completed', formatted_content: text, word_count: finish(text) }
}

/**
 * Finds characters, hints at later events (伏笔) and plot lines in a text that the user has written. The text is not
 * changed.
 */
function* extractIntel({ store, body }: Call, chapter: ChapterRow): Generator<StreamPiece> {
  const { chapter_num, chapter_title, novel_id } = chapter
  const content = required(body.content, '章节内容为空，无法同步进展')
  yield { type: 'prompt_debug', prompt_type: 'extract', prompt: '提取本章情报', chapter_num, chapter_title }
  yield thinkingPause({ store })
  yield {
    done: true,
    content,
    word_count: countWords(content),
    ...findingsOf(peopleOf(novel_id), chapter_num),
  }
}
