import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { BookAnalysisRecord, BookAnalysisRow } from '@/api/records/book-analysis'
import type { Id } from '@/api/records/reply'
import { isSuccess, numberOrZero, replyText } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { usePagedList } from '@/composables/usePagedList'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { refusalOf } from '../refusal-of'

/** An analysis, and the story ideas that AI has written for it. */
export interface ShownRecord {
  /** Missing if the service has sent no id. */
  id?: Id
  kind: string
  result: unknown
  savedIdea: string
  /** The story idea that AI has written last, whether the user has saved it or not. */
  idea: string
  /** The number of ideas that AI has written for this analysis. No more than `maxIdeas` are possible. */
  ideaCount: number
}

export const loadAnalysisHistory = ({ page }: { page: number }) =>
  api.getBookAnalysisHistory({ page, limit: 20 })

export const toShownRecord = (data: Partial<BookAnalysisRecord>): ShownRecord => ({
  id: data.id,
  kind: data.analysis_type ?? '',
  result: data.result,
  savedIdea: data.imitation_thinking ?? '',
  idea: data.imitation_thinking ?? '',
  ideaCount: numberOrZero(data.generate_count),
})

/**
 * The user's earlier analyses, and the one on the screen. When another analysis opens, `shownRecord` becomes a new
 * object, so that a late reply for the old analysis does not change the new one.
 */
export function useAnalysisRecords() {
  const shownRecord = ref<ShownRecord>()
  const resultOpen = ref(false)
  const historyOpen = ref(false)
  const openingId = ref<Id>()
  const history = reactive(usePagedList<BookAnalysisRow>(loadAnalysisHistory))
  const ifNewest = useNewestRequest()

  function show(next: ShownRecord) {
    shownRecord.value = next
    historyOpen.value = false
    resultOpen.value = true
  }

  function openHistory() {
    historyOpen.value = true
    void history.reload()
  }

  function closeHistory() {
    historyOpen.value = false
    openingId.value = undefined
  }

  /** Loads an analysis and shows it. If the user taps two of them quickly, only the second one opens. */
  async function openAnalysisRecord({ id }: Pick<BookAnalysisRow, 'id'>) {
    openingId.value = id
    const request = api.getBookAnalysisDetail(id).catch(refusalOf('获取详情失败，请重试'))
    const reply = await ifNewest(request)
    if (reply === undefined || openingId.value !== id) return
    openingId.value = undefined
    if (isSuccess(reply) && reply.data) show(toShownRecord(reply.data))
    else if (hasLoginToken()) showToast(isSuccess(reply) ? '获取详情失败' : replyText(reply, '获取详情失败'))
  }

  return {
    shownRecord,
    resultOpen,
    historyOpen,
    openingId,
    history,
    show,
    openHistory,
    closeHistory,
    openAnalysisRecord,
  }
}

export type AnalysisRecords = ReturnType<typeof useAnalysisRecords>
