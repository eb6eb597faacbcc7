import { until } from '@vueuse/core'
import { onScopeDispose, reactive, ref, type Ref } from 'vue'
import { isReplyLost } from '@/api/outcomes'
import { maybeChargedText } from '@/api/failure-keywords'
import type { ComicPage } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import type { ComicFailure } from '../calls/comic-action'
import { reportFailedRequest } from '../calls/report-failed-request'
import { isQueueFullError, reportFullQueue } from '../calls/report-full-queue'
import type { Billing } from '../calls/useBilling'
import { isCancelled } from '../calls/usePriceQuestions'
import type { Pages } from '../page-list/usePages'
import type { Shots } from '../shots/useShots'
import { slownessText } from './slowness-text'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
  billing: Billing
  showEditorMessage: (text: string) => void
}

interface Merge {
  id: Id
  /**
   * "requested" until the service replies, then "waiting" until the service has merged the pictures and texts of the
   * page into one image. Both become "slow" after a while.
   */
  state: 'requested' | 'waiting' | 'slow' | 'merged' | 'failed'
  text: string
  /**
   * The error of the request for the image, if its reply was lost. The list of pages then tells whether the service
   * is making the image all the same. If not, this error is shown.
   */
  lostReplyError?: ComicFailure
  /** Added to the image's address, because a new image may have the same address as the old one. */
  version?: number
}
export type MergePage = (page: ComicPage) => Promise<void>

const action = 'generate_page_image'
const slowAfterMs = 20_000
const acceptedStatuses = ['pending', 'queued', 'completed']

export const isMerged = ({ image_url, merge_status }: ComicPage) =>
  Boolean(image_url) || Number(merge_status) === 2
export const hasMergeFailed = ({ merge_status }: ComicPage) => Number(merge_status) === 3

function failureText(failure: ComicFailure) {
  const code = failure.message !== maybeChargedText && failure.code
  return `${readableReason(failure) || '页面生成失败'}${code ? `（错误码 ${code}）` : ''}`
}

/**
 * Merges pages: the service turns the pictures, frame and texts of a page into one image. This is needed for a
 * preview and for publishing.
 */
export function usePageImages({ projectId, pages, shots, billing, showEditorMessage }: Editor) {
  /**
   * The pages whose image was requested in this preview or publication, by page id. The image of a page is only
   * requested a second time if the user taps 重试.
   */
  const merges = reactive(new Map<string, Merge>())
  /**
   * Why no more images are requested: the user has declined the price, the queue is full, or the login has expired.
   */
  const haltReason = ref('')
  const runNumber = ref(0)
  let pageImageVersion = Date.now()

  const pageOf = ({ id }: Merge) => pages.list.value.find((page) => `${page.id}` === `${id}`)
  const isCurrent = (merge: Merge) => merges.get(`${merge.id}`) === merge
  const bodyOf = ({ id }: Merge) => ({ project_id: projectId.value, page_id: id })
  const allMerges = () => [...merges.values()]

  function fail(merge: Merge, failure: ComicFailure) {
    const isQueueError = isQueueFullError(failure)
    const text = isQueueError ? failure.message : failureText(failure)
    const page = pageOf(merge)
    // If the page has an image in spite of the error, that image is shown. It is up to date, because each change of a
    // page removes the old image.
    const hasPicture = page !== undefined && isMerged(page)
    Object.assign(merge, hasPicture ? { state: 'merged' } : { state: 'failed', text })
    if (haltReason.value || !isCurrent(merge)) return
    if (isQueueError || isCancelled(failure) || failure.code === 401) haltReason.value = text
    if (!hasPicture && !reportFullQueue(failure)) reportFailedRequest(text, showEditorMessage)
  }

  function updateFromPage(merge: Merge) {
    const page = pageOf(merge)
    const status = Number(page?.merge_status)
    if (!page) merges.delete(`${merge.id}`)
    else if (isMerged(page)) {
      if (merge.lostReplyError) billing.discardUsedPayment(action, bodyOf(merge))
      Object.assign(merge, { state: 'merged', version: Date.now() })
    } else if (merge.lostReplyError && status !== 1) fail(merge, merge.lostReplyError)
    else if (hasMergeFailed(page)) Object.assign(merge, { state: 'failed', text: page.merge_error ?? '' })
  }
  const pagePolling = usePoll(() => pages.reload({ polled: true }), {
    intervalMs: () => (allMerges().some(({ state }) => state === 'waiting') ? 1000 : 3000),
    handleReply() {
      const isWaiting = ({ state }: Merge) => state === 'waiting' || state === 'slow'
      allMerges().filter(isWaiting).forEach(updateFromPage)
      return !allMerges().some(isWaiting)
    },
  })

  function markSlow(merge: Merge) {
    if (!isCurrent(merge) || !['requested', 'waiting'].includes(merge.state)) return
    merge.state = 'slow'
    const isOpen = `${pages.currentPage.value?.id}` === `${merge.id}`
    merge.text = slownessText(isOpen ? shots.currentShots.value : [])
    if (!pagePolling.polling.value) void pagePolling.start()
  }

  async function sendMerge(merge: Merge, isWanted: () => boolean) {
    /**
     * Whether the result of this request still matters. It does not if the page already has its image, if the user
     * has tapped 重试 (which sends a new request), or if the preview or publication has ended.
     */
    const isUnfinished = () => isCurrent(merge) && merge.state !== 'merged'
    let timer: ReturnType<typeof setTimeout> | undefined
    function onWaitingFor(awaited: 'service' | 'user') {
      clearTimeout(timer)
      if (awaited === 'service') timer = setTimeout(markSlow, slowAfterMs, merge)
    }
    try {
      const options = { onWaitingFor, isWanted: () => isWanted() && isUnfinished() }
      const reply = await billing.callBilledComicAction(action, bodyOf(merge), options)
      const { status, image_url } = reply ?? {}
      if (status === 'completed' && image_url) pages.setPageFields(merge.id, { image_url, merge_status: 2 })
      else if (!acceptedStatuses.includes(status))
        throw new Error('页面合成未返回结果（服务端合并被中断或超时），请稍后重试')
    } catch (reason) {
      if (!isUnfinished()) return
      if (!isReplyLost(reason as ComicFailure)) return fail(merge, reason as ComicFailure)
      merge.lostReplyError = reason as ComicFailure
    }
    if (merge.state === 'requested') merge.state = 'waiting'
    if (isCurrent(merge)) void pagePolling.start()
  }

  function startMerge(page: ComicPage, isWanted: () => boolean) {
    const key = `${page.id}`
    merges.set(key, { id: page.id, state: haltReason.value ? 'failed' : 'requested', text: haltReason.value })
    if (!haltReason.value) void sendMerge(merges.get(key)!, isWanted)
  }

  /**
   * Ends the preview or publication. No images of further pages are requested from the service, and the user is no
   * longer asked to agree to a price. Images that were already requested are still stored when they arrive.
   */
  function endMergeRun() {
    runNumber.value++
    haltReason.value = ''
    merges.clear()
    pagePolling.stop()
  }
  onScopeDispose(endMergeRun)

  return {
    mergeOf: ({ id }: ComicPage): Readonly<Merge> | undefined => merges.get(`${id}`),
    versionOf: ({ id }: ComicPage) => merges.get(`${id}`)?.version ?? pageImageVersion,
    isHalted: () => haltReason.value !== '',
    endMergeRun,
    /**
     * Starts a preview or publication. Returns a function that requests the image of a page and waits for it. If the
     * service is slow, the function stops waiting, but the image is still shown when it arrives. A second call for
     * the same page does nothing.
     */
    startMergeRun(): MergePage {
      endMergeRun()
      const thisRun = runNumber.value
      pageImageVersion = Date.now()
      return async (page) => {
        const key = `${page.id}`
        if (thisRun !== runNumber.value || merges.has(key)) return
        startMerge(page, () => thisRun === runNumber.value && !haltReason.value)
        await until(() => ['requested', 'waiting'].includes(merges.get(key)?.state ?? '')).toBe(false)
      }
    },
    retry(page: ComicPage) {
      const thisRun = runNumber.value
      haltReason.value = ''
      startMerge(page, () => thisRun === runNumber.value)
    },
  }
}

export type PageImages = ReturnType<typeof usePageImages>
