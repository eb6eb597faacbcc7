import { ok, required, type Endpoint } from '../../core/call.ts'
import { novelOf } from '../owned.ts'
import { compareVersions, reviewText } from '../seed/reviews.ts'
import { textsToCompare, listVersions, versionToRestore } from '../versions.ts'

export const shortStoryHistoryApi: Endpoint = {
  get_generation_history: (call) => listVersions(call, `short:${novelOf(call, call.query.novel_id).id}`),

  /**
   * Returns an earlier version of a short story, and also saves it as the current text. The app does not save it
   * itself.
   */
  restore_generation_version: (call) => {
    const { scope, content, word_count } = versionToRestore(call)
    novelOf(call, scope.split(':')[1]).content = content
    return ok({ content, word_count }, '恢复成功')
  },

  ai_review: (call) => {
    novelOf(call, call.body.novel_id)
    return ok({ review: reviewText(required(call.body.content, '内容不能为空')) })
  },

  ai_compare: (call) => {
    const [a, b] = textsToCompare(call)
    return ok({ compare: compareVersions(a, b) })
  },
}
