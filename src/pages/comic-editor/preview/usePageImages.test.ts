import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { maybeChargedText } from '@/api/failure-keywords'
import type { ComicPage } from '@/api/records/comics'
import { createApiError } from '@/api/request-client'
import type { Billing } from '../calls/useBilling'
import type { Pages } from '../page-list/usePages'
import type { Shots } from '../shots/useShots'
import { usePageImages } from './usePageImages'

const showAlert = vi.hoisted(() => vi.fn())
vi.mock('@/shell/dialogs', () => ({ showAlert }))

beforeEach(() => {
  vi.useFakeTimers()
  showAlert.mockClear()
})
afterEach(() => void vi.useRealTimers())
const passSeconds = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

type Options = Parameters<Billing['callBilledComicAction']>[2] & object
type SendReply = (options: Options) => Promise<unknown>

/**
 * Opens a comic with three pages. `answer` replies to the requests for their images. After `list(fields)`, each
 * reload of the pages returns these fields for every page. After `list(undefined)`, each reload fails.
 */
function open(answer: SendReply) {
  const pages = ref<ComicPage[]>([1, 2, 3].map((id) => ({ id, page_no: id, merge_status: 0 })))
  let listed: Partial<ComicPage> | undefined = {}
  const ask = vi.fn((_: string, __: object, options: Options) => {
    options.onWaitingFor?.('service')
    return answer(options)
  })
  const showEditorMessage = vi.fn()
  const settle = vi.fn()
  const scope = effectScope()
  const merges = scope.run(() =>
    usePageImages({
      projectId: ref(1),
      pages: {
        list: pages,
        currentPage: ref(pages.value[0]),
        setPageFields: () => {},
        async reload() {
          if (!listed) throw new Error('HTTP 502')
          pages.value = pages.value.map((page) => ({ ...page, ...listed }))
        },
      } as unknown as Pages,
      shots: { currentShots: ref([{ id: 1, shot_no: 2, shot_status: 3 }]) } as unknown as Shots,
      billing: { callBilledComicAction: ask, discardUsedPayment: settle } as unknown as Billing,
      showEditorMessage,
    }),
  )!
  const stateOf = (number: number) => merges.mergeOf(pages.value[number - 1]!)
  return {
    ...merges,
    pages,
    stateOf,
    ask,
    say: showEditorMessage,
    list: (told: typeof listed) => void (listed = told),
  }
}

it('creating the image of a comic page counts as slow after 20 seconds, not counting the time in which the user reads the price', async () => {
  let agree!: () => void
  const { startMergeRun, pages, stateOf, list } = open(async ({ onWaitingFor }) => {
    onWaitingFor?.('user')
    await new Promise<void>((resolve) => (agree = resolve))
    onWaitingFor?.('service')
    return new Promise(() => {})
  })
  const done = vi.fn()
  void startMergeRun()(pages.value[0]!).then(done)
  await passSeconds(60)
  agree()
  await passSeconds(19)
  expect(done).not.toHaveBeenCalled()
  await passSeconds(2)
  expect(done).toHaveBeenCalled()
  expect(stateOf(1)?.text).toBe(
    '合成较慢（服务器繁忙）；本页第2格（生成失败）镜头未完成生成，正在后台继续等待结果…',
  )
  list({ image_url: 'a.png', merge_status: 2 })
  await passSeconds(3)
  expect(stateOf(1)?.state).toBe('merged')
})

it.each([
  [
    'the image still appears as soon as the list of pages contains it',
    { merge_status: 1 },
    { merge_status: 2, image_url: 'a.png' },
    'merged',
    [],
  ],
  [
    'an error message appears if the list of pages shows that the service is not making the image',
    { merge_status: 0 },
    {},
    'failed',
    [['页面生成失败（错误码 504）']],
  ],
  [
    'a dialog warns that the user may have been charged for an image that the service is not making',
    { merge_status: 0 },
    {},
    'failed',
    [[maybeChargedText]],
    maybeChargedText,
  ],
])(
  'if the reply to the request for the image of a comic page is lost, %s',
  async (_, first, then, state, said, message = 'HTTP 504') => {
    const lost = createApiError({ message, code: 504, isReplyLost: true })
    const { startMergeRun, pages, stateOf, ask, say, list } = open(() => Promise.reject(lost))
    list(undefined)
    const requestPageMerge = startMergeRun()
    void requestPageMerge(pages.value[0]!)
    await passSeconds(5)
    expect(stateOf(1)?.state).toBe('waiting')
    list(first)
    await passSeconds(2)
    list(then)
    await passSeconds(2)
    expect(stateOf(1)?.state).toBe(state)
    const told = message === maybeChargedText ? showAlert : say
    expect(told.mock.calls).toEqual(said)
    await requestPageMerge(pages.value[0]!)
    expect(ask).toHaveBeenCalledOnce()
  },
)

it('if the queue for page images is full, the user is told once, and no page is sent again until the user retries it', async () => {
  const full = createApiError({ message: '队列已满', code: 500 })
  const { startMergeRun, retry, pages, stateOf, ask } = open(() => Promise.reject(full))
  const requestPageMerge = startMergeRun()
  await Promise.all(pages.value.slice(0, 2).map(requestPageMerge))
  await requestPageMerge(pages.value[2]!)
  await passSeconds(60)
  for (const page of pages.value) await requestPageMerge(page)
  expect([1, 2, 3].map((number) => stateOf(number)?.text)).toEqual(Array(3).fill('队列已满'))
  expect(ask).toHaveBeenCalledTimes(2)
  expect(showAlert).toHaveBeenCalledOnce()
  retry(pages.value[2]!)
  expect(ask).toHaveBeenCalledTimes(3)
})

it('after the preview of a comic is closed, no further page image is requested and no failure is shown', async () => {
  let refuse!: (failure: Error) => void
  const { startMergeRun, endMergeRun, pages, ask, say } = open(() => new Promise((_, no) => (refuse = no)))
  const requestPageMerge = startMergeRun()
  const first = requestPageMerge(pages.value[0]!)
  const isWanted = ask.mock.calls[0]![2].isWanted!
  expect(isWanted()).toBe(true)
  endMergeRun()
  await first
  await requestPageMerge(pages.value[1]!)
  refuse(new Error('画面合成失败'))
  await passSeconds(1)
  expect(isWanted()).toBe(false)
  expect(ask).toHaveBeenCalledOnce()
  expect(say).not.toHaveBeenCalled()
})

it('the app does not ask the user to agree to the price of a page image if a retry has replaced the request, or if the image is ready', async () => {
  const { startMergeRun, retry, pages, stateOf, ask, list } = open(() => new Promise(() => {}))
  const wanted = () => ask.mock.calls.map(([, , { isWanted }]) => isWanted!())
  void startMergeRun()(pages.value[0]!)
  await passSeconds(21)
  retry(pages.value[0]!)
  expect(wanted()).toEqual([false, true])
  list({ image_url: 'a.png', merge_status: 2 })
  await passSeconds(24)
  expect(stateOf(1)?.state).toBe('merged')
  expect(wanted()).toEqual([false, false])
})
