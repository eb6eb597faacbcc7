import { promiseTimeout } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { createPaidRequest } from '@/composables/create-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import type { EditorSelection } from '../results/edit-text'
import { parseResultCards } from '../results/read-cards'
import { givesAdvice, type TaskKey } from '../tools'
import type { RequestRunner } from '../useRequestRunner'
import {
  loadHistory,
  workbenchRequest,
  type AssistantQuote,
  type AssistantResult,
  type AssistantScope,
  type JobStatus,
  type WorkbenchError,
} from '../workbench-client'

/** A task for the AI. Once it is sent, it is stored on the device until its result arrives or the job fails. */
export interface AssistantJob {
  /** The key of the price quote. If a job is sent twice with the same key, the user is charged only once. */
  key: string
  tool: string
  task: TaskKey
  /**
   * The place in the text where the result belongs. Null if the task needs no such place. Also null after a restart
   * of the app, because the text may have changed.
   */
  anchor: EditorSelection | null
  /**
   * True if the service has not started the job. `resume` then sends it again with the same `key`, so that the user
   * is not charged twice.
   */
  retryUnstarted?: boolean
}
export interface QuotedJob {
  quote: AssistantQuote
  job: AssistantJob
}

const maxPollingMs = 30_000
const pollPauseMs = 3000
/** After this time, AI is no longer working on a job. */
const maxWorkTimeMs = 30 * 60_000
const statusTimeoutMs = 8000
const generationTimeoutMs = 125_000

const isUsableResult = ({ text, cards }: AssistantResult, tool: string) =>
  givesAdvice(tool)
    ? parseResultCards(text, cards).some(({ paragraphs }) => paragraphs.some((paragraph) => paragraph.text))
    : typeof text === 'string' && text.trim() !== ''

const tooManyRequests = 429
/**
 * Whether the job may still be running although its status could not be loaded. This is so if the service had too many
 * requests, or an error.
 */
const isTemporaryFailure = ({ mayHaveBegun, code = 0 }: WorkbenchError) =>
  mayHaveBegun || code === tooManyRequests || code >= 500

/**
 * Sends a task to the AI after the user has agreed to its price, and waits for the result.
 *
 * The job is stored on the device until its result was shown or the job has failed. So the user does not pay again if
 * a reply is lost or the phone closes the app.
 */
export function useJob(
  scope: AssistantScope,
  requestRunner: RequestRunner,
  show: (result: AssistantResult, job: AssistantJob) => void,
) {
  const quotedJob = shallowRef<QuotedJob | null>(null)
  const newPaidRequest = (job?: AssistantJob) =>
    createPaidRequest({
      kind: 'assistant',
      subject: Object.entries(scope).join(),
      isWanted: () => true,
      // `anchor` is the place in the text where the result belongs. It is not stored on the device, because the text
      // may have changed when the app opens again.
      snapshot: () => ({ ...job, anchor: null }),
    })
  let paidRequest = newPaidRequest()
  const pendingJob = shallowRef<AssistantJob | null>(
    (paidRequest.oldestPending()?.known as AssistantJob) ?? null,
  )
  const isAwaitingResult = ref(false)
  const isPageOpen = useStillWanted()

  function clearJob() {
    pendingJob.value = null
    paidRequest.clearPending()
  }

  function finish(result: AssistantResult, job: AssistantJob) {
    // If the page was closed meanwhile, the job stays on the device. Its result is offered when the page opens again.
    if (!isPageOpen()) return
    clearJob()
    show(result, job)
  }

  function failJob(text: string): never {
    clearJob()
    throw new Error(text)
  }

  async function send(job: AssistantJob) {
    job.retryUnstarted = false
    let refusal = ''
    const body = { ...scope, key: job.key }
    const result = await workbenchRequest<AssistantResult>('generate', {}, body, generationTimeoutMs).catch(
      (failure: WorkbenchError) => {
        if (failure.code === 401) {
          // The user has to log in first. `resume` then sends the job again.
          job.retryUnstarted = true
          throw failure
        }
        if (failure.canRecover) return null
        if (!failure.mayHaveBegun) failJob(failure.message)
        refusal = failure.message
      },
    )
    if (result && isUsableResult(result, job.tool)) finish(result, job)
    else await pollJob(job, { refusal })
  }

  async function findInHistory({ key }: AssistantJob) {
    const { history } = await loadHistory(scope, statusTimeoutMs)
    const entry = history.find(({ quote_key }) => quote_key === key)
    return entry ? { state: 'ready', result: { ...entry, text: entry.result_text } } : { state: 'missing' }
  }

  /**
   * Asks the service for the result until it is ready, for up to 30 seconds.
   *
   * `sendOutcome` is only passed right after the job was sent. If the service replied with a server error, `refusal`
   * is the message of that error. AI may still finish the job, so the user only sees the message when it is clear
   * that there will be no result.
   */
  async function pollJob(job: AssistantJob, sendOutcome?: { refusal: string }) {
    requestRunner.progressText.value = '正在查询本次提交的结果…'
    const deadline = Date.now() + maxPollingMs
    let isUnknownToService = false
    let unstartedCount = 0

    const loadStatus = async (): Promise<JobStatus | undefined> => {
      if (isUnknownToService) return findInHistory(job)
      try {
        return await workbenchRequest('job_status', { ...scope, key: job.key }, undefined, statusTimeoutMs)
      } catch (failure) {
        if ((failure as WorkbenchError).code !== 404) throw failure
        isUnknownToService = true
        return findInHistory(job)
      }
    }

    for (let isLast = false; !isLast;) {
      // `isLast` means that the app asks for the result for the last time. Do not check the deadline after the pause
      // below instead: if the phone sleeps during the pause, the app still has to ask once more when it wakes up.
      isLast = Date.now() + pollPauseMs > deadline
      const status = await loadStatus().catch((failure: WorkbenchError) => {
        if (failure.canRecover || (isTemporaryFailure(failure) && (sendOutcome || !isLast))) return
        if (failure.code === 401) throw failure
        if (sendOutcome?.refusal) failJob(sendOutcome.refusal)
        const ageMs = Date.now() - (paidRequest.oldestPending()?.at ?? 0)
        const mayBeRunning = isTemporaryFailure(failure) && ageMs < maxWorkTimeMs
        // A job that may still be running stays on the device, so that its result is offered when the page opens
        // again. Any other job is deleted, because it would only block the assistant.
        if (!mayBeRunning) paidRequest.clearPending()
        throw failure
      })
      if (status?.state === 'ready') {
        if (status.result && isUsableResult(status.result, job.tool)) return finish(status.result, job)
        failJob('本次结果未能读取。可打开历史结果重试。')
      }
      if (status?.state === 'failed')
        failJob(sendOutcome?.refusal || '本次生成未完成。如有预扣，字包已退回。可重新提交。')
      if (sendOutcome?.refusal && ['quote', 'missing'].includes(status?.state ?? ''))
        failJob(sendOutcome.refusal)
      unstartedCount = status?.state === 'quote' ? unstartedCount + 1 : 0
      if (unstartedCount === 3) {
        job.retryUnstarted = true
        throw new Error('服务端尚未开始生成。点「查看上次提交的结果」可继续本次任务。')
      }
      if (!isLast) await promiseTimeout(pollPauseMs)
    }
    // If the service does not know the job, the next attempt sends it again.
    job.retryUnstarted = isUnknownToService
    throw new Error('暂时未收到本次结果。点「查看上次提交的结果」继续查询。')
  }

  async function runWithWaitScreen(run: () => Promise<void>, progress: string) {
    if (requestRunner.busy.value) return
    isAwaitingResult.value = true
    await requestRunner.run(run, progress)
    quotedJob.value = null
    isAwaitingResult.value = false
  }

  function confirmQuote() {
    if (!quotedJob.value || requestRunner.busy.value) return
    const { job } = quotedJob.value
    pendingJob.value = job
    paidRequest = newPaidRequest(job)
    paidRequest.markSent()
    const progress = job.tool === 'research' ? '正在检索网页并整理资料…' : '正在生成候选内容…'
    return runWithWaitScreen(() => send(job), progress)
  }

  function resume() {
    const job = pendingJob.value
    if (job)
      return runWithWaitScreen(
        () => (job.retryUnstarted ? send(job) : pollJob(job)),
        '正在查询本次提交的结果…',
      )
  }

  return { quotedJob, pendingJob, isAwaitingResult, confirmQuote, resume }
}
