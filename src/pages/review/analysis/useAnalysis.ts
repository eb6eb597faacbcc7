import { ref } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { BookAnalysisRow } from '@/api/records/book-analysis'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted } from '@/api/replies'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { showConfirm } from '@/shell/dialogs'
import { loadHistory, type Records } from '../records/useRecords'
import { tellFailedAnalysis } from './tell-failed-analysis'
import { longestScene, type Inputs } from './useInputs'

type Kind = 'scene' | 'full'
const shortestScene = 100

/** Its author would rather wait for the run before. */
const waits = new Error()

/** A second run of the same costs as much as the first, which may still be going on. */
async function askToPayAgain() {
  const text = '上次的分析可能仍在进行，完成后会出现在“拆书历史”中。重新开始将再次消耗字数。'
  const question = { title: '重新开始拆书？', confirmText: '重新开始', cancelText: '再等等' }
  if (!(await showConfirm(text, question))) throw waits
}

/** The long runs that take a scene or a book apart. They cost words, which the buttons have named. */
export function useAnalysis({ scene, book, settle }: Inputs, records: Records) {
  /** The sheet in which something is typed. */
  const inputOpen = ref<Kind>()
  const analysing = ref<Kind>()
  const isWanted = useStillWanted()

  /** What was sent last and not answered. */
  let lost = ''
  /** The history may not have been asked since. */
  const answered: BookAnalysisRow[] = []
  /** A run whose answer was lost goes on to its end: before it is paid for again, its record is looked for. */
  const once = <Body extends object>(
    kind: Kind,
    send: (body: Body) => Promise<ApiReply>,
    isAbout: (row: BookAnalysisRow, body: Body) => boolean,
  ) =>
    sendOnce<Body, BookAnalysisRow>({
      async send(body) {
        const sent = JSON.stringify(body)
        if (sent === lost) await askToPayAgain()
        lost = sent
        const reply = await send(body).catch((failure) => failure)
        if (!isUnanswered(reply)) lost = ''
        if (reply instanceof Error) throw reply
        const { result, log_id: id } = reply?.data ?? {}
        if (id) answered.push({ id, analysis_type: kind })
        return { ...reply, data: { id, result } }
      },
      before: () => records.history.value.value?.concat(answered) ?? null,
      async load() {
        const reply = await loadHistory()
        return { ...reply, data: reply.data?.list }
      },
      isFrom: (row, body) => row.analysis_type === kind && isAbout(row, body),
    })

  const analyzeScene = once('scene', api.analyzeScene, () => true)
  const analyzeFull = once('full', api.analyzeFull, (row, { book_title }: { book_title: string }) =>
    isSameTitle(row.book_title, book_title),
  )

  function openInput(kind: Kind) {
    inputOpen.value = kind
    void records.history.load()
  }

  async function analyse(kind: Kind, send: () => Promise<ApiReply>) {
    if (analysing.value) return
    analysing.value = kind
    const reply = await send().catch((failure) => failure)
    const { id, result } = accepted(reply) ? reply.data : {}
    if (result || id) await take(kind, id, result)
    else if (reply !== waits) await tellFailedAnalysis(accepted(reply) ? {} : reply, isWanted)
    analysing.value = undefined
  }

  /** For whoever has left it stands in the history; so does one that has been looked for and found. */
  async function take(kind: Kind, id: Id | undefined, result: unknown) {
    lost = ''
    settle(kind)
    if (!isWanted()) return
    inputOpen.value = undefined
    if (result) records.show({ id, kind, result, savedIdea: '', idea: '', ideaCount: 0 })
    else await records.openAnalysisRecord({ id: id! })
  }

  function runSceneAnalysis() {
    const { text, dimension } = scene
    if (text.length < shortestScene) return showToast('小说内容不能为空或太短')
    const content = text.slice(0, longestScene)
    const body = { content, analysis_type: dimension, book_title: '未知书名', book_author: '未知作者' }
    return analyse('scene', () => analyzeScene(body))
  }

  function runFullAnalysis() {
    const body = { book_title: book.title.trim(), book_author: book.author.trim(), platform: book.platform }
    if (!body.book_title || !body.book_author) return showToast('请输入书名和作者')
    return analyse('full', () => analyzeFull(body))
  }

  return { inputOpen, analysing, openInput, runSceneAnalysis, runFullAnalysis }
}

export type Analysis = ReturnType<typeof useAnalysis>
