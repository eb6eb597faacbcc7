import { computed, ref } from 'vue'
import { api } from '@/api'
import type { BookAnalysisRow } from '@/api/records/book-analysis'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, listIn, recordIn } from '@/api/replies'
import { isSameTitle } from '@/composables/send-once'
import { usePaidRun } from '@/composables/usePaidRun'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import { loadHistory, type Records } from '../records/useRecords'
import { tellFailedAnalysis } from './tell-failed-analysis'
import { longestScene, type Inputs } from './useInputs'

type Kind = 'scene' | 'full'
const shortestScene = 100

const question = {
  title: '重新开始拆书？',
  content: '上次的分析可能仍在进行，完成后会出现在“拆书历史”中。重新开始将再次消耗字数。',
  confirmText: '重新开始',
}

interface Analysed {
  kind: Kind
  /** The same is asked about before it is paid for again. */
  subject: string
  send: () => Promise<ApiReply>
  isAbout?: (row: BookAnalysisRow) => boolean
}

/** The long runs that take a scene or a book apart. They cost words, which the buttons have named. */
export function useAnalysis({ scene, book, settle }: Inputs, records: Records) {
  /** The sheet in which something is typed. */
  const inputOpen = ref<Kind>()
  const isWanted = useStillWanted()
  const { busy, running, request } = usePaidRun(isWanted)
  const lastKind = ref<Kind>()
  const opening = ref(false)
  const analysing = computed(() => (running.value || opening.value ? lastKind.value : undefined))
  /** They belong to orders of their own; the history may not have been asked since. */
  const answered: Id[] = []

  const knownIds = () => records.history.value.value?.map(({ id }) => id).concat(answered)

  /** What stands in the history now and did not when the run was sent. */
  async function findRecord({ kind, isAbout = () => true }: Analysed, known: Id[] | undefined) {
    if (!known) return undefined
    const reply = await loadHistory()
    if (!accepted(reply)) throw reply
    const isKnown = new Set([...known, ...answered].map(String))
    const row = listIn<BookAnalysisRow>(reply.data?.list).find(
      (row) => row.analysis_type === kind && isAbout(row) && !isKnown.has(String(row.id)),
    )
    return row && { code: 200, data: { log_id: row.id } }
  }

  function openInput(kind: Kind) {
    inputOpen.value = kind
    void records.history.load()
  }

  async function analyse(asked: Analysed) {
    if (busy.value || opening.value) return
    const { kind, subject, send } = asked
    lastKind.value = kind
    const reply: ApiReply | undefined = await request({
      kind: `analysis_${kind}`,
      subject,
      question,
      known: knownIds,
      find: (known) => findRecord(asked, known),
      ask(order) {
        order.leaves()
        return send()
      },
    }).catch((failure) => failure)
    if (!reply) return
    const { log_id: id, result } = accepted(reply) ? recordIn(reply.data) : {}
    if (result || id) await take(kind, id, result)
    else await tellFailedAnalysis(accepted(reply) ? {} : reply, isWanted)
  }

  /** For whoever has left it stands in the history; so does one that has been looked for and found. */
  async function take(kind: Kind, id: Id | undefined, result: unknown) {
    if (id) answered.push(id)
    settle(kind)
    if (!isWanted()) return
    inputOpen.value = undefined
    if (result) return records.show({ id, kind, result, savedIdea: '', idea: '', ideaCount: 0 })
    opening.value = true
    await records.openAnalysisRecord({ id: id! })
    opening.value = false
  }

  function runSceneAnalysis() {
    const { text, dimension } = scene
    if (text.length < shortestScene) return showToast('小说内容不能为空或太短')
    const content = text.slice(0, longestScene)
    const body = { content, analysis_type: dimension, book_title: '未知书名', book_author: '未知作者' }
    return analyse({ kind: 'scene', subject: digestOf(body), send: () => api.analyzeScene(body) })
  }

  function runFullAnalysis() {
    const body = { book_title: book.title.trim(), book_author: book.author.trim(), platform: book.platform }
    const { book_title: subject } = body
    if (!subject || !body.book_author) return showToast('请输入书名和作者')
    return analyse({
      kind: 'full',
      subject,
      send: () => api.analyzeFull(body),
      isAbout: (row) => isSameTitle(row.book_title, subject),
    })
  }

  return { inputOpen, analysing, openInput, runSceneAnalysis, runFullAnalysis }
}

export type Analysis = ReturnType<typeof useAnalysis>
