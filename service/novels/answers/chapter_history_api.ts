import { ok, required, type Endpoint } from '../../core/call.ts'
import { chapterOf } from '../owned.ts'
import { compareVersions, reviewText } from '../seed/reviews.ts'
import { textsToCompare, listVersions, versionToRestore } from '../versions.ts'

export const chapterHistoryApi: Endpoint = {
  get_generation_history_list: (call) =>
    listVersions(call, `chapter:${chapterOf(call, call.query.chapter_id).id}`),

  restore_generation_version: (call) => {
    const { content, word_count, chapter_intel } = versionToRestore(call)
    return ok({ content, word_count, chapter_intel }, '恢复成功')
  },

  ai_review: (call) => {
    chapterOf(call, call.body.chapter_id)
    return ok({ review: reviewText(required(call.body.content, '内容不能为空')) })
  },

  ai_compare_versions: (call) => {
    const [a, b] = textsToCompare(call)
    return ok({ comparison: compareVersions(a, b) })
  },
}
