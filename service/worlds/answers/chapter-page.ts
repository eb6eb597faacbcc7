import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { streamReply, thinkingPause, contentEvents, type StreamPiece } from '../../core/streams.ts'
import { timeText } from '../../core/times.ts'
import { countWords } from '../../core/words.ts'
import { changeCredits } from '../../money/money.ts'
import { beginVersion, previewOf, versionsOf } from '../../novels/versions.ts'
import {
  castOf,
  composeVersion,
  findingsOf,
  editableChapterOf,
  ownChapterOf,
  readableChapterOf,
  scopeOf,
  textOf,
} from '../chapter-texts.ts'
import type { ChapterRunRow, WorldChapterRow } from '../rows.ts'

function checkMembershipAndCredits({ user }: Call, credits: number) {
  if (!user.is_vip) throw new Refusal('VIP已到期，请续费', 403, 200, { redirect: '/vip' })
  if (user.word_count < credits) throw new Refusal('字包不足，请先充值字包', 402)
}

/**
 * The actions of a chapter's page: they load and save its text, restore its versions, and let AI write or analyse it.
 */
export const chapterPage: Endpoint = {
  get_chapter_detail: (call) => {
    const chapter = readableChapterOf(call, call.query.chapter_id)
    return ok({
      ...chapter,
      ...textOf(call, chapter),
      has_generation_history: versionsOf(call.store, scopeOf(chapter)).length > 0,
      appearing_characters: castOf(call, chapter).map((character) => {
        const { id: character_id, name, occupation, portrait_url, portrait_thumb_url } = character
        return { character_id, name, occupation, portrait_url, portrait_thumb_url }
      }),
    })
  },

  save_chapter_content: (call) => {
    const { body } = call
    if (body.title !== undefined) {
      ownChapterOf(call, body.chapter_id).title = required(body.title, '章节标题不能为空')
      return ok(undefined, '保存成功')
    }
    const chapter = editableChapterOf(call, body.chapter_id)
    const text = textOf(call, chapter)
    text.updated_at = timeText()
    if (body.outline !== undefined) text.outline = String(body.outline)
    if (body.target_word_count) chapter.target_word_count = Number(body.target_word_count)
    if (typeof body.content === 'string') {
      text.content_text = body.content
      text.intelligence_json = body.intelligence ? JSON.stringify(body.intelligence) : ''
      chapter.actual_word_count = countWords(body.content)
    }
    return ok({ word_cost: text.final_word_cost }, '保存成功')
  },

  delete_chapter: (call) => {
    const { store } = call
    const { id, story_id } = ownChapterOf(call, call.body.chapter_id)
    delete store.worldChapters[id]
    store.worldStories[story_id].chapter_count--
    return ok(undefined, '删除成功')
  },

  get_chapter_history_list: (call) => {
    const versions = versionsOf(call.store, scopeOf(ownChapterOf(call, call.query.chapter_id)))
    return ok({
      list: versions.reverse().map((version) => ({
        ...version,
        content: undefined,
        intelligence: undefined,
        content_preview: previewOf(version),
      })),
    })
  },

  restore_chapter_history: (call) => {
    const version = call.store.generations[String(call.body.history_id)]
    const [kind, chapter] = version?.scope.split(':') ?? []
    if (kind !== 'world') throw new Refusal('该版本不存在', 404)
    editableChapterOf(call, chapter)
    const { content, word_count, final_word_cost, intelligence } = version
    return ok({ content, word_count, word_cost: final_word_cost ?? 0, intelligence }, '恢复成功')
  },

  pre_deduct_chapter_words: (call) => {
    const { store, user, body } = call
    const { id, target_word_count } = editableChapterOf(call, body.chapter_id)
    // If the reply to this request is lost, the app sends the request again. The credits for the chapter are already
    // reserved in that case, and must not be reserved twice.
    const unusedRun = rowsOf(store.chapterRuns).find((run) => run.chapter_id === id && !run.isBegun)
    if (unusedRun) return ok({ task_id: String(unusedRun.id) })
    const libraries = (body.public_library_ids ?? []) as unknown[]
    const reserved = libraries.reduce<number>(
      (sum, library) => sum + (store.publicLibraries[String(library)]?.price ?? 0),
      target_word_count,
    )
    checkMembershipAndCredits(call, reserved)
    changeCredits(store, user, -reserved, '章节正文预扣')
    return ok({ task_id: String(addRow<ChapterRunRow>(store.chapterRuns, { chapter_id: id, reserved }).id) })
  },

  generate_chapter_content_stream: (call) => {
    const chapter = editableChapterOf(call, call.body.chapter_id)
    const run = call.store.chapterRuns[String(call.body.task_id)]
    if (run?.chapter_id !== chapter.id || run.isBegun) throw new Refusal('请先预扣字包')
    run.isBegun = true
    return streamReply(call, writeChapter(call, chapter, run))
  },

  sync_chapter_intelligence: (call) => {
    const { store, user, body } = call
    const chapter = editableChapterOf(call, body.chapter_id)
    const content = required(body.content, '章节正文为空，无法同步进展')
    const words = countWords(content)
    checkMembershipAndCredits(call, words)
    const intelligence = findingsOf(call, chapter)
    intelligence.timeline_development = `改写后的第${chapter.chapter_no}章共 ${words} 字。${intelligence.timeline_development}`
    beginVersion(store, scopeOf(chapter), { intelligence, final_word_cost: words })(content)
    changeCredits(store, user, -words, '同步章节进展')
    return ok({ intelligence })
  },
}

async function* writeChapter(
  call: Call,
  chapter: WorldChapterRow,
  { reserved }: ChapterRunRow,
): AsyncGenerator<StreamPiece> {
  const { store, user } = call
  const intelligence = findingsOf(call, chapter)
  const text = composeVersion(call, chapter)
  const words = countWords(text)
  const finish = beginVersion(store, scopeOf(chapter), { intelligence })
  yield { type: 'status', message: '角色们正在入场...' }
  yield thinkingPause(call)
  yield { type: 'intelligence', intelligence }
  let sent = ''
  const progress = () => ({ content: sent, word_count: countWords(sent) })
  // The streamed text begins with blank lines, as texts of an AI often do. The finished text does not contain them.
  for (const { content } of contentEvents(`\n\n\u3000${text}`, store.stream.step)) {
    sent += content
    yield { type: 'content', ...progress(), content }
  }
  yield { type: 'content_snapshot', ...progress() }
  finish(text)
  versionsOf(store, scopeOf(chapter)).at(-1)!.final_word_cost = words
  textOf(call, chapter).final_word_cost = words
  changeCredits(store, user, reserved - words, '章节正文结余返还')
  yield { type: 'done', formatted_content: text, final_word_cost: words, actual_word_count: words }
}
