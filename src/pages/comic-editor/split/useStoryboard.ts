import { computed, ref, watch } from 'vue'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError } from '@/api/records/reply'
import { includesId } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reportFailedRequest } from '../calls/report-failed-request'
import type { Billing } from '../calls/useBilling'
import type { Project } from '../frame/useProject'
import type { Pages } from '../page-list/usePages'

interface SplitStatus {
  /** "pending", "running", "completed" or "failed"; anything else when there is none. */
  status?: string
  splitting?: boolean | number
  page_count?: number
  shot_count?: number
  error?: string
}
const isRunning = (split?: SplitStatus) =>
  Boolean(split?.splitting) || ['pending', 'running'].includes(split?.status ?? '')

const action = 'ai_split_shots'
const usualPause = 10_000
const pauseAfterFailure = 5000

interface Editor {
  project: Project
  pages: Pages
  billing: Billing
  showMessage: (text: string) => void
}

/** The service makes pages and shots of the chapter. It takes minutes, and goes on without the page. */
export function useStoryboard({ project, pages, billing, showMessage }: Editor) {
  const { projectId } = project
  const tell = (reason: string) => reportFailedRequest(reason, showMessage, '分镜失败：')
  /** It was begun although nobody had said so. */
  const settle = () => billing.clearPayment(action, { project_id: projectId.value })
  /** How far the author has come: the dialog was confirmed, the service asked, the price agreed to. */
  const step = ref<'' | 'confirmed' | 'asked' | 'ordered'>('')
  const isDialogOpen = ref(false)

  const ask = () =>
    callComicAction<SplitStatus>('check_split_status', { project_id: projectId.value }, { polled: true })
  let split: SplitStatus | undefined
  /** What is known before the first look. */
  let known: SplitStatus | undefined
  let pause = usualPause

  async function look() {
    pause = pauseAfterFailure
    split = known ?? (await ask())
    // It is over once its pages are here.
    if (!isRunning(split)) await pages.reload()
    known = undefined
    pause = usualPause
    return split
  }
  const { polling, start } = usePoll(look, { isDone: (split) => !isRunning(split), intervalMs: () => pause })

  /** `lost` is why nobody knows whether it was begun: only new pages tell that it was. */
  async function waitForSplit(told?: SplitStatus, lost?: ApiError) {
    const before = pages.list.value.map(({ id }) => id)
    known = told
    if ((await start()) !== 'done') return
    const { status, page_count, shot_count, error } = split ?? {}
    const isDone = lost ? pages.list.value.some(({ id }) => !includesId(before, id)) : status === 'completed'
    const [first] = pages.list.value
    if (isDone && lost) settle()
    // It may be open since before its shots were there. A service may say no more than that the split is over.
    if (first && (isDone || !(lost || status))) void pages.selectPage(first)
    if (isDone)
      showMessage(`分镜完成：共 ${page_count ?? pages.list.value.length} 页，${shot_count ?? 0} 个镜头`)
    else if (lost || status === 'failed') tell(error || lost?.message || '未知错误')
  }

  /** One that was begun earlier, or elsewhere. */
  async function resume() {
    const found = await ask().catch(() => undefined)
    if (isRunning(found)) void waitForSplit(found)
  }
  const isEmpty = computed(() => pages.isLoaded.value && !pages.list.value.length)
  watch([pages.isLoaded, isEmpty], ([listed, empty], [wasListed]) => {
    if (!polling.value && (empty || listed !== wasListed)) void resume()
  })

  async function order() {
    step.value = 'asked'
    try {
      const body = { project_id: projectId.value, clear_existing: true }
      const reply = await billing.callBilledComicAction(action, body, {
        billingAction: 'split',
        onAgreed: () => (step.value = 'ordered'),
        onWaitingFor: (of) => of === 'author' && (step.value = 'asked'),
      })
      const goesOn = isRunning(reply) || reply?.task_id
      void waitForSplit(goesOn ? undefined : { ...reply, status: 'completed' })
    } catch (reason) {
      const failure = reason as ApiError
      const lost = isOutcomeUnknown(failure) ? failure : undefined
      const found = await ask().catch(() => undefined)
      if (isRunning(found) && lost) settle()
      if (isRunning(found)) void waitForSplit(found)
      else if (lost) void waitForSplit(undefined, lost)
      else tell(failure.message)
    }
  }

  async function startStoryboardSplit(style_key: string) {
    if (step.value || polling.value) return
    if (!style_key) return showMessage('请先选择画风')
    step.value = 'confirmed'
    try {
      await project.saveProject({ style_key })
      isDialogOpen.value = false
      const question = '重新生成分镜会清空当前所有页面和镜头，是否继续？'
      if (!pages.list.value.length || (await showConfirm(question))) await order()
    } catch (failure) {
      showMessage((failure as Error).message)
    } finally {
      step.value = ''
    }
  }

  return {
    isDialogOpen,
    /** None can be started meanwhile. */
    isStarting: computed(() => step.value !== ''),
    isAsking: computed(() => step.value === 'asked'),
    /** Paid, or on its way. */
    isBusy: computed(() => step.value === 'ordered' || polling.value),
    startStoryboardSplit,
  }
}
