import { ok, pageOf, Refusal, type Call, type Endpoint } from '../call.ts'
import { chapterOf, required } from '../owned.ts'
import { rowsOf } from '../rows.ts'
import { compareVersions, reviewText } from '../seed/reviews.ts'

function versionOf(call: Call, id: unknown) {
  const version = call.store.generations[String(id)]
  if (!version) throw new Refusal('该版本不存在', 404)
  chapterOf(call, version.chapter_id)
  return version
}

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
    const version = versionOf(call, call.body.history_id)
    if (version.status !== 'completed') throw new Refusal('该版本没有可恢复的内容')
    const { content, word_count, chapter_intel } = version
    return ok({ content, word_count, chapter_intel }, '恢复成功')
  },

  ai_review: (call) => {
    chapterOf(call, call.body.chapter_id)
    return ok({ review: reviewText(required(call.body.content, '内容不能为空')) })
  },

  ai_compare_versions: (call) => {
    const [a, b] = [call.body.version_a_id, call.body.version_b_id].map((id) => versionOf(call, id))
    return ok({ comparison: compareVersions(a.content, b.content) })
  },
}
