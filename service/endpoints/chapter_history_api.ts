import { ok, pageOf, Refusal, type Endpoint } from '../call.ts'
import { chapterOf } from '../owned.ts'
import { rowsOf } from '../rows.ts'

export const chapterHistoryApi: Endpoint = {
  get_generation_history_list: (call) => {
    const chapter = chapterOf(call, call.query.chapter_id)
    const versions = rowsOf(call.store.generations).filter((version) => version.chapter_id === chapter.id)
    const { list, pagination } = pageOf(versions.reverse(), call.query)
    return ok({
      list: list.map((version) => ({
        ...version,
        chapter_intel: undefined,
        content_preview: version.content.slice(0, 120),
      })),
      pagination,
    })
  },

  restore_generation_version: (call) => {
    const version = call.store.generations[call.body.history_id]
    if (!version) throw new Refusal('该版本不存在', 404)
    chapterOf(call, version.chapter_id)
    if (version.status !== 'completed') throw new Refusal('该版本没有可恢复的内容')
    const { content, word_count, chapter_intel } = version
    return ok({ content, word_count, chapter_intel }, '恢复成功')
  },
}
