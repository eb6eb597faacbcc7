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
import { isQueueFull, reportFullQueue } from '../calls/report-full-queue'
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
  showMessage: (text: string) => void
}

interface Merge {
  id: Id
  /** "asked" until the service has answered, then "waiting" for its picture. Either may become "slow". */
  state: 'asked' | 'waiting' | 'slow' | 'merged' | 'failed'
  text: string
  /** No answer has come. Only the list of pages tells whether it was begun. */
  lost?: ComicFailure
  /** Its picture may have changed at the same address. */
  version?: number
}
export type MergePage = (page: ComicPage) => Promise<void>

const action = 'generate_page_image'
const longestWait = 20_000
const underway = ['pending', 'queued', 'completed']

export const isMerged = ({ image_url, merge_status }: ComicPage) =>
  Boolean(image_url) || Number(merge_status) === 2

function reasonOf(failure: ComicFailure) {
  const code = failure.message !== maybeChargedText && failure.code
  return `${readableReason(failure) || '页面生成失败'}${code ? `（错误码 ${code}）` : ''}`
}

/** Makes each page one picture, for a preview and before the comic is published. */
export function usePageImages({ projectId, pages, shots, billing, showMessage }: Editor) {
  /** Of the open preview or publication, by page: what was asked for once is asked for again by its author only. */
  const merges = reactive(new Map<string, Merge>())
  /** Why no further page is asked for: its author has said no, or the next one would fail as well. */
  const halt = ref('')
  const run = ref(0)
  let since = Date.now()

  const pageOf = ({ id }: Merge) => pages.list.value.find((page) => `${page.id}` === `${id}`)
  const isCurrent = (merge: Merge) => merges.get(`${merge.id}`) === merge
  const bodyOf = ({ id }: Merge) => ({ project_id: projectId.value, page_id: id })
  const all = () => [...merges.values()]

  function fail(merge: Merge, failure: ComicFailure) {
    const isFull = isQueueFull(failure)
    const text = isFull ? failure.message : reasonOf(failure)
    const page = pageOf(merge)
    // A page that has changed has no picture any more: one that is there shows it as it is.
    const hasPicture = page !== undefined && isMerged(page)
    Object.assign(merge, hasPicture ? { state: 'merged' } : { state: 'failed', text })
    if (halt.value || !isCurrent(merge)) return
    if (isFull || isCancelled(failure) || failure.code === 401) halt.value = text
    if (!hasPicture && !reportFullQueue(failure)) reportFailedRequest(text, showMessage)
  }

  function look(merge: Merge) {
    const page = pageOf(merge)
    const status = Number(page?.merge_status)
    if (!page) merges.delete(`${merge.id}`)
    else if (isMerged(page)) {
      if (merge.lost) billing.clearPayment(action, bodyOf(merge))
      Object.assign(merge, { state: 'merged', version: Date.now() })
    } else if (merge.lost && status !== 1) fail(merge, merge.lost)
    else if (status === 3) Object.assign(merge, { state: 'failed', text: page.merge_error ?? '' })
  }
  const listing = usePoll(() => pages.reload({ polled: true }), {
    intervalMs: () => (all().some(({ state }) => state === 'waiting') ? 1000 : 3000),
    isDone() {
      const isWaiting = ({ state }: Merge) => state === 'waiting' || state === 'slow'
      all().filter(isWaiting).forEach(look)
      return !all().some(isWaiting)
    },
  })

  function tellSlowness(merge: Merge) {
    if (!isCurrent(merge) || !['asked', 'waiting'].includes(merge.state)) return
    merge.state = 'slow'
    const isOpen = `${pages.currentPage.value?.id}` === `${merge.id}`
    merge.text = slownessText(isOpen ? shots.list.value : [])
    if (!listing.polling.value) void listing.start()
  }

  async function ask(merge: Merge, isWanted: () => boolean) {
    /** Neither replaced by another try nor found in the list meanwhile. */
    const isOpen = () => isCurrent(merge) && merge.state !== 'merged'
    let timer: ReturnType<typeof setTimeout> | undefined
    function onWaitingFor(of: 'service' | 'author') {
      clearTimeout(timer)
      if (of === 'service') timer = setTimeout(tellSlowness, longestWait, merge)
    }
    try {
      const options = { onWaitingFor, isWanted: () => isWanted() && isOpen() }
      const reply = await billing.callBilledComicAction(action, bodyOf(merge), options)
      const { status, image_url } = reply ?? {}
      if (status === 'completed' && image_url) pages.setPageFields(merge.id, { image_url, merge_status: 2 })
      else if (!underway.includes(status))
        throw new Error('页面合成未返回结果（服务端合并被中断或超时），请稍后重试')
    } catch (reason) {
      if (!isOpen()) return
      if (!isReplyLost(reason as ComicFailure)) return fail(merge, reason as ComicFailure)
      merge.lost = reason as ComicFailure
    }
    if (merge.state === 'asked') merge.state = 'waiting'
    if (isCurrent(merge)) void listing.start()
  }

  function begin(page: ComicPage, isWanted: () => boolean) {
    const key = `${page.id}`
    merges.set(key, { id: page.id, state: halt.value ? 'failed' : 'asked', text: halt.value })
    if (!halt.value) void ask(merges.get(key)!, isWanted)
  }

  /** Nothing more is asked for, and no price. What is on its way still reaches its page. */
  function endMerges() {
    run.value++
    halt.value = ''
    merges.clear()
    listing.stop()
  }
  onScopeDispose(endMerges)

  return {
    mergeOf: ({ id }: ComicPage): Readonly<Merge> | undefined => merges.get(`${id}`),
    versionOf: ({ id }: ComicPage) => merges.get(`${id}`)?.version ?? since,
    isHalted: () => halt.value !== '',
    endMerges,
    /** Gives a function that resolves once a page is merged, cannot be, or takes long. It does nothing for one that was asked for. */
    beginMerges(): MergePage {
      endMerges()
      const own = run.value
      since = Date.now()
      return async (page) => {
        const key = `${page.id}`
        if (own !== run.value || merges.has(key)) return
        begin(page, () => own === run.value && !halt.value)
        await until(() => ['asked', 'waiting'].includes(merges.get(key)?.state ?? '')).toBe(false)
      }
    },
    retry(page: ComicPage) {
      const own = run.value
      halt.value = ''
      begin(page, () => own === run.value)
    },
  }
}

export type PageImages = ReturnType<typeof usePageImages>
