import { promiseTimeout } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError, Id } from '@/api/records/reply'
import { includesId } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reportFailedRequest } from '../calls/report-failed-request'
import type { Billing } from '../calls/useBilling'
import type { Project } from '../frame/useProject'
import type { Pages } from '../page-list/usePages'

interface SplitStatus {
  /**
   * `"pending"`, `"running"`, `"completed"` or `"failed"`. Any other value means that the chapter was never split
   * into comic pages and pictures.
   */
  status?: string
  splitting?: boolean | number
  page_count?: number
  shot_count?: number
  error?: string
}
const isSplitRunning = (split?: SplitStatus) =>
  Boolean(split?.splitting) || ['pending', 'running'].includes(split?.status ?? '')

const splitAction = 'ai_split_shots'
const pollPauseMs = 10_000
const retryPauseMs = 5000
/** If the list of pages takes longer than this, or cannot be loaded, 一键分镜 starts with the list on the screen. */
const maxListWaitMs = 3000

interface Editor {
  project: Project
  pages: Pages
  billing: Billing
  showEditorMessage: (text: string) => void
}

/**
 * Lets AI split the chapter into comic pages and pictures (一键分镜). This takes minutes, and goes on if the user leaves
 * the editor.
 */
export function useStoryboard({ project, pages, billing, showEditorMessage }: Editor) {
  const { projectId } = project
  const isWanted = useStillWanted()
  const reportFailure = (reason: string) => reportFailedRequest(reason, showEditorMessage, '分镜失败：')
  /**
   * Deletes the stored token that proves the payment for 一键分镜. Called if the service has started but its reply
   * was lost: the token is then used up and cannot pay for another split.
   */
  const discardUsedPayment = () => billing.discardUsedPayment(splitAction, { project_id: projectId.value })
  /**
   * How far the user has come in starting 一键分镜: `'confirmed'` after choosing a drawing style, `'asked'` while the
   * price is loading or shown, `'ordered'` after agreeing to the price.
   */
  const startStep = ref<'' | 'confirmed' | 'asked' | 'ordered'>('')
  /** Whether the dialog is open in which the user chooses a drawing style and starts 一键分镜. */
  const isDialogOpen = ref(false)

  const loadStatus = () =>
    callComicAction<SplitStatus>('check_split_status', { project_id: projectId.value }, { polled: true })
  let splitStatus: SplitStatus | undefined
  /**
   * The status that the caller of `waitForSplit` has already received from the service. The first poll uses this
   * status instead of loading it again.
   */
  let givenStatus: SplitStatus | undefined
  let pauseMs = pollPauseMs

  async function pollSplitStatus() {
    pauseMs = retryPauseMs
    splitStatus = givenStatus ?? (await loadStatus())
    // Load the new pages before the polling ends. If that fails, `usePoll` calls this function again.
    if (!isSplitRunning(splitStatus)) await pages.reload()
    givenStatus = undefined
    pauseMs = pollPauseMs
    return splitStatus
  }
  const { polling, start: startSplitPolling } = usePoll(pollSplitStatus, {
    handleReply: (status) => !isSplitRunning(status),
    intervalMs: () => pauseMs,
  })
  const splitInProgress = computed(() => startStep.value === 'ordered' || polling.value)

  /**
   * Waits until the service has split the chapter into comic pages, and shows the outcome. If the reply to the
   * request was lost, pass its error as `lostReplyError`, and the pages from before the request as `earlierIds`. The
   * service may never have received that request, so only new pages prove that it was successful.
   */
  async function waitForSplit(
    initialStatus?: SplitStatus,
    lostReplyError?: ApiError,
    earlierIds: readonly Id[] = [],
  ) {
    givenStatus = initialStatus
    if ((await startSplitPolling()) !== 'done') return
    const { status, page_count, shot_count, error } = splitStatus ?? {}
    const isDone = lostReplyError
      ? pages.list.value.some(({ id }) => !includesId(earlierIds, id))
      : status === 'completed'
    const [firstPage] = pages.list.value
    if (isDone && lostReplyError) discardUsedPayment()
    // Open the first page, even if it is open already: it may have been loaded before AI had added its pictures.
    // Without a `status`, it is unknown whether the split was successful, so open the page in this case as well.
    if (firstPage && (isDone || !(lostReplyError || status))) void pages.selectPage(firstPage)
    if (isDone)
      showEditorMessage(`分镜完成：共 ${page_count ?? pages.list.value.length} 页，${shot_count ?? 0} 个镜头`)
    else if (lostReplyError || status === 'failed')
      reportFailure(error || lostReplyError?.message || '未知错误')
  }

  /**
   * If the service is already splitting the chapter into comic pages and pictures, waits until it has finished. The
   * user may have started this earlier or on another device. The status is requested until the service sends it:
   * otherwise the editor would look as if the chapter was never split, and the user could pay for it again.
   */
  const { start: findRunningSplit } = usePoll(
    async () => {
      const currentStatus = await loadStatus()
      // The splitting may have ended right after the empty list of pages was loaded.
      if (isEmpty.value && currentStatus?.status === 'completed') await pages.reload()
      return currentStatus
    },
    {
      handleReply(currentStatus) {
        if (!splitInProgress.value && isSplitRunning(currentStatus)) void waitForSplit(currentStatus)
        return true
      },
      intervalMs: retryPauseMs,
    },
  )
  function resume() {
    if (!splitInProgress.value) void findRunningSplit()
  }
  const isEmpty = computed(() => pages.isLoaded.value && !pages.list.value.length)
  watch([pages.isLoaded, isEmpty], ([listed, empty], [wasListed]) => {
    if (empty || listed !== wasListed) resume()
  })

  async function requestSplit() {
    startStep.value = 'asked'
    // The new pages may be listed before the request fails, because the list is loaded when the user returns to the app.
    const earlierIds = pages.list.value.map(({ id }) => id)
    try {
      const body = { project_id: projectId.value, clear_existing: true }
      const reply = await billing.callBilledComicAction(splitAction, body, {
        billingAction: 'split',
        onAgreed: () => (startStep.value = 'ordered'),
        onWaitingFor: (awaited) => awaited === 'user' && (startStep.value = 'asked'),
      })
      const isStillRunning = isSplitRunning(reply) || reply?.task_id
      void waitForSplit(isStillRunning ? undefined : { ...reply, status: 'completed' })
    } catch (reason) {
      const failure = reason as ApiError
      const lostReplyError = isOutcomeUnknown(failure) ? failure : undefined
      const currentStatus = await loadStatus().catch(() => undefined)
      if (isSplitRunning(currentStatus) && lostReplyError) discardUsedPayment()
      if (isSplitRunning(currentStatus)) void waitForSplit(currentStatus)
      else if (lostReplyError) void waitForSplit(undefined, lostReplyError, earlierIds)
      else reportFailure(failure.message)
    }
  }

  async function startStoryboardSplit(style_key: string) {
    if (startStep.value || polling.value) return
    if (!style_key) return showEditorMessage('请先选择画风')
    startStep.value = 'confirmed'
    try {
      // The chapter may have been split on another device. Then the user has to agree before those pages are replaced.
      const listed = Promise.race([pages.refreshPages().catch(() => {}), promiseTimeout(maxListWaitMs)])
      await project.saveProject({ style_key })
      await listed
      isDialogOpen.value = false
      const question = '重新生成分镜会清空当前所有页面和镜头，是否继续？'
      if (!pages.list.value.length || (await showConfirm(question, { isWanted }))) await requestSplit()
    } catch (failure) {
      showEditorMessage((failure as Error).message)
    } finally {
      startStep.value = ''
    }
  }

  return {
    isDialogOpen,
    openSplitFlow: () => void (isDialogOpen.value = true),
    /**
     * True from the moment the user confirms the dialog 一键分镜 until the service has started or the attempt has
     * failed. Meanwhile, the user cannot start a second attempt.
     */
    isStartingSplit: computed(() => startStep.value !== ''),
    isAskingPrice: computed(() => startStep.value === 'asked'),
    /**
     * Whether the user has agreed to the price, or the service is splitting the chapter into comic pages and
     * pictures.
     */
    splitInProgress,
    resume,
    startStoryboardSplit,
  }
}
