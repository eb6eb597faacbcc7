import { promiseTimeout } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { createPaidRequest } from '@/composables/create-paid-request'
import type { EditorPosition } from '../results/edit-text'
import { parseResultCards } from '../results/read-cards'
import { givesCards, type TaskKey } from '../tools'
import type { BusyWork } from '../useBusyWork'
import {
  readHistory,
  workbenchRequest,
  type AssistantQuote,
  type AssistantResult,
  type AssistantScope,
  type WorkbenchError,
} from '../workbench-client'

export interface AssistantJob {
  /** Of its price. */
  key: string
  tool: string
  task: TaskKey
  /** Where its result belongs, if anywhere. */
  anchor: EditorPosition | null
  /** The service has not begun: the next look sends the job again, under the same price. */
  isUnstarted?: boolean
}
export interface Offer {
  quote: AssistantQuote
  job: AssistantJob
}

const patience = 30_000
const pause = 3000
const quick = 8000
const longestRun = 125_000

const isUsable = ({ text, cards }: AssistantResult, tool: string) =>
  givesCards(tool)
    ? parseResultCards(text, cards).some(({ paragraphs }) => paragraphs.some((paragraph) => paragraph.text))
    : typeof text === 'string' && text.trim() !== ''

const tooOften = 429
/** Whether a refused look says nothing of the job: it came too soon, or the service has failed, whatever its reason. */
const isPassing = ({ mayHaveBegun, code = 0 }: WorkbenchError) =>
  mayHaveBegun || code === tooOften || code >= 500

/**
 * A priced job of the assistant. Once confirmed it stays until its result has been shown or the service has given it up,
 * also when the phone closes the app: nobody pays twice because a reply was lost.
 */
export function useJob(
  scope: AssistantScope,
  work: BusyWork,
  show: (result: AssistantResult, job: AssistantJob) => void,
) {
  const offer = shallowRef<Offer | null>(null)
  const newPaidRequest = (job?: AssistantJob) =>
    createPaidRequest({
      kind: 'assistant',
      subject: Object.entries(scope).join(),
      isWanted: () => true,
      // The place in the text may be another by the time that the page opens again.
      snapshot: () => ({ ...job, anchor: null }),
    })
  let paidRequest = newPaidRequest()
  const pending = shallowRef<AssistantJob | null>(
    (paidRequest.oldestPending()?.known as AssistantJob) ?? null,
  )
  const waiting = ref(false)

  function settle() {
    pending.value = null
    paidRequest.clearPending()
  }

  function finish(result: AssistantResult, job: AssistantJob) {
    settle()
    show(result, job)
  }

  function giveUp(text: string): never {
    settle()
    throw new Error(text)
  }

  async function send(job: AssistantJob) {
    job.isUnstarted = false
    let refusal = ''
    const body = { ...scope, key: job.key }
    const result = await workbenchRequest<AssistantResult>('generate', {}, body, longestRun).catch(
      (failure: WorkbenchError) => {
        if (failure.code === 401) {
          // The job waits for its author to sign in again.
          job.isUnstarted = true
          throw failure
        }
        if (failure.canRecover) return null
        if (!failure.mayHaveBegun) giveUp(failure.message)
        refusal = failure.message
      },
    )
    if (result && isUsable(result, job.tool)) finish(result, job)
    else await poll(job, { refusal })
  }

  async function findInHistory({ key }: AssistantJob) {
    const { history } = await readHistory(scope, quick)
    const found = history.find(({ quote_key }) => quote_key === key)
    return found ? { state: 'ready', result: { ...found, text: found.result_text } } : { state: 'missing' }
  }

  /** Of a job that was just `sent`, and perhaps refused: that is told unless it has begun all the same. */
  async function poll(job: AssistantJob, sent?: { refusal: string }) {
    work.progress.value = '正在查询本次提交的结果…'
    const deadline = Date.now() + patience
    let isForgotten = false
    let unstarted = 0

    const look = async (): Promise<{ state?: string; result?: AssistantResult } | undefined> => {
      if (isForgotten) return findInHistory(job)
      try {
        return await workbenchRequest('job_status', { ...scope, key: job.key }, undefined, quick)
      } catch (failure) {
        if ((failure as WorkbenchError).code !== 404) throw failure
        isForgotten = true
        return findInHistory(job)
      }
    }

    for (let isLast = false; !isLast;) {
      // Judged before the pause: a phone that slept through it looks once more.
      isLast = Date.now() + pause > deadline
      const status = await look().catch((failure: WorkbenchError) => {
        if (failure.canRecover || (isPassing(failure) && (sent || !isLast))) return
        if (failure.code === 401) throw failure
        if (sent?.refusal) giveUp(sent.refusal)
        // Nobody who opens the page anew is held up by it.
        paidRequest.clearPending()
        throw failure
      })
      if (status?.state === 'ready') {
        if (status.result && isUsable(status.result, job.tool)) return finish(status.result, job)
        giveUp('本次结果未能读取。可打开历史结果重试。')
      }
      if (status?.state === 'failed')
        giveUp(sent?.refusal || '本次生成未完成。如有预扣，字包已退回。可重新提交。')
      if (sent?.refusal && ['quote', 'missing'].includes(status?.state ?? '')) giveUp(sent.refusal)
      unstarted = status?.state === 'quote' ? unstarted + 1 : 0
      if (unstarted === 3) {
        job.isUnstarted = true
        throw new Error('服务端尚未开始生成。点「查看上次提交的结果」可继续本次任务。')
      }
      if (!isLast) await promiseTimeout(pause)
    }
    job.isUnstarted = isForgotten
    throw new Error('暂时未收到本次结果。点「查看上次提交的结果」继续查询。')
  }

  async function wait(run: () => Promise<void>, progress: string) {
    if (work.busy.value) return
    waiting.value = true
    await work.run(run, progress)
    offer.value = null
    waiting.value = false
  }

  function confirm() {
    if (!offer.value || work.busy.value) return
    const { job } = offer.value
    pending.value = job
    paidRequest = newPaidRequest(job)
    paidRequest.markSent()
    const progress = job.tool === 'research' ? '正在检索网页并整理资料…' : '正在生成候选内容…'
    return wait(() => send(job), progress)
  }

  function resume() {
    const job = pending.value
    if (job) return wait(() => (job.isUnstarted ? send(job) : poll(job)), '正在查询本次提交的结果…')
  }

  return { offer, pending, waiting, confirm, resume }
}
