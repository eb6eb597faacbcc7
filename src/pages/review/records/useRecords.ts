import { ref } from 'vue'
import { api } from '@/api'
import type { BookAnalysisRecord, BookAnalysisRow } from '@/api/records/book-analysis'
import type { Id } from '@/api/records/reply'
import { isSuccess, rowsOrEmpty, numberOrZero, replyText } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { refusalOf } from '../refusal-of'

/** An analysis with the ideas that belong to it. */
export interface ShownRecord {
  /** Missing where the service has named none. */
  id?: Id
  kind: string
  result: unknown
  /** Kept with the record by the service. */
  savedIdea: string
  /** The latest one written, saved or not. */
  idea: string
  /** How many have been written. */
  ideaCount: number
}

export const loadHistory = () => api.getBookAnalysisHistory({ page: 1, limit: 20 })

export const readRecord = (data: Partial<BookAnalysisRecord>): ShownRecord => ({
  id: data.id,
  kind: data.analysis_type ?? '',
  result: data.result,
  savedIdea: data.imitation_thinking ?? '',
  idea: data.imitation_thinking ?? '',
  ideaCount: numberOrZero(data.generate_count),
})

/** The analyses of the user, and the one on the screen, which is replaced as a whole. */
export function useRecords() {
  const record = ref<ShownRecord>()
  const resultOpen = ref(false)
  const historyOpen = ref(false)
  /** The row whose record is on its way. */
  const opening = ref<Id>()
  const history = useRemoteValue(loadHistory, (data) => rowsOrEmpty<BookAnalysisRow>(data))
  const newest = useNewestRequest()

  function show(next: ShownRecord) {
    record.value = next
    historyOpen.value = false
    resultOpen.value = true
  }

  function openHistory() {
    historyOpen.value = true
    void history.load()
  }

  function closeHistory() {
    historyOpen.value = false
    opening.value = undefined
  }

  /** Of two that are tapped in quick succession the second one counts. */
  async function openAnalysisRecord({ id }: Pick<BookAnalysisRow, 'id'>) {
    opening.value = id
    const asked = api.getBookAnalysisDetail(id).catch(refusalOf('获取详情失败，请重试'))
    const reply = await newest(asked)
    if (reply === undefined || opening.value !== id) return
    opening.value = undefined
    if (isSuccess(reply) && reply.data) show(readRecord(reply.data))
    else if (hasLoginToken()) showToast(isSuccess(reply) ? '获取详情失败' : replyText(reply, '获取详情失败'))
  }

  return {
    record,
    resultOpen,
    historyOpen,
    opening,
    history,
    show,
    openHistory,
    closeHistory,
    openAnalysisRecord,
  }
}

export type Records = ReturnType<typeof useRecords>
