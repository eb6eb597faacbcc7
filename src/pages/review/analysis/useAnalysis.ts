import { computed, ref } from 'vue'
import { api } from '@/api'
import { isForbiddenOrGone, isOutcomeUnknown, outcomeOf, refusalReason } from '@/api/outcomes'
import type { BookAnalysisRow, NewAnalysis } from '@/api/records/book-analysis'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, includesId, isRefused, rowsOrEmpty, recordOrEmpty } from '@/api/replies'
import { isSameTrimmed } from '@/composables/send-once'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import { loadAnalysisHistory, toShownRecord, type AnalysisRecords } from '../records/useAnalysisRecords'
import { sentAnalysisStore } from './sent-analyses'
import { reportFailedAnalysis } from './report-failed-analysis'
import { maxSceneLength, type Inputs } from './useInputs'

type Kind = 'scene' | 'full'
const minSceneLength = 100

const retryQuestion = {
  title: '重新开始拆书？',
  content: '上次的分析可能仍在进行，完成后会出现在“拆书历史”中。重新开始将再次消耗字数。',
  confirmText: '重新开始',
}

interface AnalysisRequest {
  kind: Kind
  /** The title of the analysed book. Missing if a scene is analysed. */
  title?: string
  body: object
  send: () => Promise<ApiReply<NewAnalysis>>
}

/**
 * Sends scenes and books to be analysed by AI. That may take minutes and costs credits. The price is on the button,
 * so no dialog asks the user to confirm it.
 */
export function useAnalysis({ scene, book, markAnalysed }: Inputs, records: AnalysisRecords) {
  const openedKind = ref<Kind>()
  const isWanted = useStillWanted()
  const { busy, running, sendPaid } = usePaidRequest(isWanted)
  const lastKind = ref<Kind>()
  const isLoadingResult = ref(false)
  const runningKind = computed(() => (running.value || isLoadingResult.value ? lastKind.value : undefined))
  const sentAnalyses = sentAnalysisStore()

  /** Returns undefined if the history has not loaded yet. */
  function loadedRecordIds() {
    const { rows, empty } = records.history
    return rows.length || empty ? rows.map(({ id }) => id) : undefined
  }

  /**
   * Looks in the history for the result of an earlier request whose reply was lost. `existingIds` are the records
   * that existed before that request.
   */
  async function findNewRecordId({ kind, title }: AnalysisRequest, subject: string, existingIds: Id[]) {
    const reply = await loadAnalysisHistory({ page: 1 })
    if (!isSuccess(reply)) throw reply
    const isNew = (row: BookAnalysisRow) =>
      row.analysis_type === kind &&
      (title === undefined || isSameTrimmed(row.book_title, title)) &&
      !includesId(existingIds, row.id)
    return sentAnalyses.findRecord(rowsOrEmpty<BookAnalysisRow>(reply.data).filter(isNew), subject)?.id
  }

  /**
   * Looks for an earlier analysis of the same text whose result the user has not seen yet. If there is none, the
   * user pays for a new analysis. So this function rejects if it cannot load the history or the result.
   */
  async function findUnseenResult(
    analysisRequest: AnalysisRequest,
    subject: string,
    existingIds: Id[] | undefined,
  ): Promise<ApiReply<NewAnalysis> | undefined> {
    const id =
      sentAnalyses.unseenRecordId(subject) ??
      (existingIds && (await findNewRecordId(analysisRequest, subject, existingIds)))
    if (id === undefined) return undefined
    const found = await outcomeOf(api.getBookAnalysisDetail(id))
    // If the page was closed meanwhile, the result stays unseen. The page shows it when the user tries again.
    if (!isWanted()) return undefined
    if (!isSuccess(found) && !isForbiddenOrGone(found))
      throw new Error(refusalReason(found, '获取详情失败，请重试'))
    sentAnalyses.markSeen(id)
    return isSuccess(found) ? { code: 200, data: { ...found.data, log_id: id } } : undefined
  }

  function openInput(kind: Kind) {
    openedKind.value = kind
    void records.history.reload()
  }

  async function analyse(analysisRequest: AnalysisRequest) {
    if (busy.value || isLoadingResult.value) return
    const { kind, title = '', body, send } = analysisRequest
    const subject = digestOf(body)
    lastKind.value = kind
    const replyPromise = sendPaid({
      kind: `analysis_${kind}`,
      subject,
      retryQuestion,
      canShowResult: isWanted,
      snapshot: loadedRecordIds,
      isSlow: true,
      findResult: (idsBefore) => findUnseenResult(analysisRequest, subject, idsBefore),
      async send(paidRequest) {
        paidRequest.markSent()
        const storeOutcome = paidRequest.isPending() ? sentAnalyses.add(kind + title, subject) : () => {}
        const outcome = await outcomeOf(send())
        const { log_id: id } = recordOrEmpty(outcome.data)
        if (!isOutcomeUnknown(outcome) && (id || isRefused(outcome))) storeOutcome(id, !isWanted())
        if (outcome instanceof Error) throw outcome
        return outcome
      },
    })
    const reply = await outcomeOf(replyPromise)
    if (!reply) return
    const analysis = isSuccess(reply) ? recordOrEmpty(reply.data) : {}
    if (analysis.result || analysis.log_id) await showAnalysis(kind, analysis)
    else await reportFailedAnalysis(isSuccess(reply) ? {} : reply, isWanted)
  }

  /** Shows the result of an analysis. Users who have left the page find it in their history. */
  async function showAnalysis(kind: Kind, { log_id: id, ...record }: Partial<NewAnalysis>) {
    markAnalysed(kind)
    if (!isWanted()) return
    openedKind.value = undefined
    if (record.result) return records.show(toShownRecord({ ...record, analysis_type: kind, id }))
    isLoadingResult.value = true
    await records.openAnalysisRecord({ id: id! })
    isLoadingResult.value = false
  }

  function runSceneAnalysis() {
    const { text, dimension } = scene
    if (text.length < minSceneLength) return showToast('小说内容不能为空或太短')
    const content = text.slice(0, maxSceneLength)
    const body = { content, analysis_type: dimension, book_title: '未知书名', book_author: '未知作者' }
    return analyse({ kind: 'scene', body, send: () => api.analyzeScene(body) })
  }

  function runFullAnalysis() {
    const body = { book_title: book.title.trim(), book_author: book.author.trim(), platform: book.platform }
    const { book_title: title } = body
    if (!title || !body.book_author) return showToast('请输入书名和作者')
    return analyse({ kind: 'full', title, body, send: () => api.analyzeFull(body) })
  }

  return { openedKind, runningKind, openInput, runSceneAnalysis, runFullAnalysis }
}

export type Analysis = ReturnType<typeof useAnalysis>
