import { computed, ref } from 'vue'
import { api } from '@/api'
import { isForbiddenOrGone, isOutcomeUnknown, outcomeOf, refusalReason } from '@/api/outcomes'
import type { BookAnalysisRow, NewAnalysis } from '@/api/records/book-analysis'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, includesId, isRefused, rowsOrEmpty, recordOrEmpty } from '@/api/replies'
import { isSameTitle } from '@/composables/send-once'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import { loadHistory, readRecord, type Records } from '../records/useRecords'
import { sentAnalyses } from './sent-analyses'
import { tellFailedAnalysis } from './tell-failed-analysis'
import { longestScene, type Inputs } from './useInputs'

type Kind = 'scene' | 'full'
const shortestScene = 100

const retryQuestion = {
  title: '重新开始拆书？',
  content: '上次的分析可能仍在进行，完成后会出现在“拆书历史”中。重新开始将再次消耗字数。',
  confirmText: '重新开始',
}

interface Analysed {
  kind: Kind
  /** Of a book, for its record. */
  title?: string
  body: object
  send: () => Promise<ApiReply<NewAnalysis>>
}

/** The long runs that take a scene or a book apart. They cost words, which the buttons have named. */
export function useAnalysis({ scene, book, settle }: Inputs, records: Records) {
  /** The sheet in which something is typed. */
  const inputOpen = ref<Kind>()
  const isWanted = useStillWanted()
  const { busy, running, request } = usePaidRequest(isWanted)
  const lastKind = ref<Kind>()
  const opening = ref(false)
  const analysing = computed(() => (running.value || opening.value ? lastKind.value : undefined))
  const sent = sentAnalyses()

  const knownIds = () => records.history.value.value?.map(({ id }) => id)

  /** What stands in the history now and did not when the run was sent. */
  async function findNew({ kind, title }: Analysed, subject: string, known: Id[]) {
    const reply = await loadHistory()
    if (!isSuccess(reply)) throw reply
    const isNew = (row: BookAnalysisRow) =>
      row.analysis_type === kind &&
      (title === undefined || isSameTitle(row.book_title, title)) &&
      !includesId(known, row.id)
    return sent.find(rowsOrEmpty<BookAnalysisRow>(reply.data).filter(isNew), subject)?.id
  }

  /** Rejects while it cannot be opened: nobody pays again for what is there. */
  async function findRecord(
    asked: Analysed,
    subject: string,
    known: Id[] | undefined,
  ): Promise<ApiReply<NewAnalysis> | undefined> {
    const id = sent.unseen(subject) ?? (known && (await findNew(asked, subject, known)))
    if (id === undefined) return undefined
    const found = await outcomeOf(api.getBookAnalysisDetail(id))
    if (!isSuccess(found) && !isForbiddenOrGone(found))
      throw new Error(refusalReason(found, '获取详情失败，请重试'))
    sent.noteSeen(id)
    return isSuccess(found) ? { code: 200, data: { ...found.data, log_id: id } } : undefined
  }

  function openInput(kind: Kind) {
    inputOpen.value = kind
    void records.history.load()
  }

  async function analyse(asked: Analysed) {
    if (busy.value || opening.value) return
    const { kind, title = '', body, send } = asked
    const subject = digestOf(body)
    lastKind.value = kind
    const asking = request({
      kind: `analysis_${kind}`,
      subject,
      retryQuestion,
      canShowResult: isWanted,
      snapshot: knownIds,
      isSlow: true,
      findResult: (known) => findRecord(asked, subject, known),
      async send(paidRequest) {
        paidRequest.markSent()
        const noteRecord = paidRequest.isPending() ? sent.note(kind + title, subject) : () => {}
        const outcome = await outcomeOf(send())
        const { log_id: id } = recordOrEmpty(outcome.data)
        if (!isOutcomeUnknown(outcome) && (id || isRefused(outcome))) noteRecord(id, !isWanted())
        if (outcome instanceof Error) throw outcome
        return outcome
      },
    })
    const reply = await outcomeOf(asking)
    if (!reply) return
    const analysis = isSuccess(reply) ? recordOrEmpty(reply.data) : {}
    if (analysis.result || analysis.log_id) await take(kind, analysis)
    else await tellFailedAnalysis(isSuccess(reply) ? {} : reply, isWanted)
  }

  /** For whoever has left it stands in the history; so does one that has been looked for and found. */
  async function take(kind: Kind, { log_id: id, ...record }: Partial<NewAnalysis>) {
    settle(kind)
    if (!isWanted()) return
    inputOpen.value = undefined
    if (record.result) return records.show(readRecord({ ...record, analysis_type: kind, id }))
    opening.value = true
    await records.openAnalysisRecord({ id: id! })
    opening.value = false
  }

  function runSceneAnalysis() {
    const { text, dimension } = scene
    if (text.length < shortestScene) return showToast('小说内容不能为空或太短')
    const content = text.slice(0, longestScene)
    const body = { content, analysis_type: dimension, book_title: '未知书名', book_author: '未知作者' }
    return analyse({ kind: 'scene', body, send: () => api.analyzeScene(body) })
  }

  function runFullAnalysis() {
    const body = { book_title: book.title.trim(), book_author: book.author.trim(), platform: book.platform }
    const { book_title: title } = body
    if (!title || !body.book_author) return showToast('请输入书名和作者')
    return analyse({ kind: 'full', title, body, send: () => api.analyzeFull(body) })
  }

  return { inputOpen, analysing, openInput, runSceneAnalysis, runFullAnalysis }
}

export type Analysis = ReturnType<typeof useAnalysis>
