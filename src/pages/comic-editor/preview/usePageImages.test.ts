import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { maybeChargedText } from '@/api/failure-keywords'
import type { ComicPage } from '@/api/records/comics'
import { createApiError } from '@/api/request-client'
import type { Billing } from '../calls/useBilling'
import type { Pages } from '../page-list/usePages'
import type { Shots } from '../shots/useShots'
import { usePageImages } from './usePageImages'

const tellAlert = vi.hoisted(() => vi.fn())
vi.mock('@/shell/dialogs', () => ({ showAlert: tellAlert }))

beforeEach(() => {
  vi.useFakeTimers()
  tellAlert.mockClear()
})
afterEach(() => void vi.useRealTimers())
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

type Options = Parameters<Billing['callBilledComicAction']>[2] & object
type Answer = (options: Options) => Promise<unknown>

/** A comic of three pages; `list` is what the service tells of them from then on. */
function open(answer: Answer) {
  const pages = ref<ComicPage[]>([1, 2, 3].map((id) => ({ id, page_no: id, merge_status: 0 })))
  let listed: Partial<ComicPage> | undefined = {}
  const ask = vi.fn((_: string, __: object, options: Options) => {
    options.onWaitingFor?.('service')
    return answer(options)
  })
  const showMessage = vi.fn()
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
      shots: { list: ref([{ id: 1, shot_no: 2, shot_status: 3 }]) } as unknown as Shots,
      billing: { callBilledComicAction: ask, clearPayment: settle } as unknown as Billing,
      showMessage,
    }),
  )!
  const stateOf = (number: number) => merges.mergeOf(pages.value[number - 1]!)
  return {
    ...merges,
    pages,
    stateOf,
    ask,
    say: showMessage,
    list: (told: typeof listed) => void (listed = told),
  }
}

it('20 seconds without a picture are long, unless a price was asked meanwhile', async () => {
  let agree!: () => void
  const { beginMerges, pages, stateOf, list } = open(async ({ onWaitingFor }) => {
    onWaitingFor?.('author')
    await new Promise<void>((resolve) => (agree = resolve))
    onWaitingFor?.('service')
    return new Promise(() => {})
  })
  const done = vi.fn()
  void beginMerges()(pages.value[0]!).then(done)
  await later(60)
  agree()
  await later(19)
  expect(done).not.toHaveBeenCalled()
  await later(2)
  expect(done).toHaveBeenCalled()
  expect(stateOf(1)?.text).toBe(
    '合成较慢（服务器繁忙）；本页第2格（生成失败）镜头未完成生成，正在后台继续等待结果…',
  )
  list({ image_url: 'a.png', merge_status: 2 })
  await later(3)
  expect(stateOf(1)?.state).toBe('merged')
})

it.each([
  ['it is made', { merge_status: 1 }, { merge_status: 2, image_url: 'a.png' }, 'merged', []],
  ['it was never begun', { merge_status: 0 }, {}, 'failed', [['页面生成失败（错误码 504）']]],
  [
    'it was paid for, and never begun',
    { merge_status: 0 },
    {},
    'failed',
    [[maybeChargedText]],
    maybeChargedText,
  ],
])(
  'without an answer, the list of pages tells: %s',
  async (_, first, then, state, said, message = 'HTTP 504') => {
    const lost = createApiError({ message, code: 504, isReplyLost: true })
    const { beginMerges, pages, stateOf, ask, say, list } = open(() => Promise.reject(lost))
    list(undefined)
    const requestPageMerge = beginMerges()
    void requestPageMerge(pages.value[0]!)
    await later(5)
    expect(stateOf(1)?.state).toBe('waiting')
    list(first)
    await later(2)
    list(then)
    await later(2)
    expect(stateOf(1)?.state).toBe(state)
    const told = message === maybeChargedText ? tellAlert : say
    expect(told.mock.calls).toEqual(said)
    await requestPageMerge(pages.value[0]!)
    expect(ask).toHaveBeenCalledOnce()
  },
)

it('a full queue is told once, and no listing has a page asked for again', async () => {
  const full = createApiError({ message: '队列已满', code: 500 })
  const { beginMerges, retry, pages, stateOf, ask } = open(() => Promise.reject(full))
  const requestPageMerge = beginMerges()
  await Promise.all(pages.value.slice(0, 2).map(requestPageMerge))
  await requestPageMerge(pages.value[2]!)
  await later(60)
  for (const page of pages.value) await requestPageMerge(page)
  expect([1, 2, 3].map((number) => stateOf(number)?.text)).toEqual(Array(3).fill('队列已满'))
  expect(ask).toHaveBeenCalledTimes(2)
  expect(tellAlert).toHaveBeenCalledOnce()
  retry(pages.value[2]!)
  expect(ask).toHaveBeenCalledTimes(3)
})

it('what was begun for a preview asks for nothing more once that is closed', async () => {
  let refuse!: (failure: Error) => void
  const { beginMerges, endMerges, pages, ask, say } = open(() => new Promise((_, no) => (refuse = no)))
  const requestPageMerge = beginMerges()
  const first = requestPageMerge(pages.value[0]!)
  const isWanted = ask.mock.calls[0]![2].isWanted!
  expect(isWanted()).toBe(true)
  endMerges()
  await first
  await requestPageMerge(pages.value[1]!)
  refuse(new Error('画面合成失败'))
  await later(1)
  expect(isWanted()).toBe(false)
  expect(ask).toHaveBeenCalledOnce()
  expect(say).not.toHaveBeenCalled()
})

it('a try that was replaced asks for no price, and neither does one whose page is there', async () => {
  const { beginMerges, retry, pages, stateOf, ask, list } = open(() => new Promise(() => {}))
  const wanted = () => ask.mock.calls.map(([, , { isWanted }]) => isWanted!())
  void beginMerges()(pages.value[0]!)
  await later(21)
  retry(pages.value[0]!)
  expect(wanted()).toEqual([false, true])
  list({ image_url: 'a.png', merge_status: 2 })
  await later(24)
  expect(stateOf(1)?.state).toBe('merged')
  expect(wanted()).toEqual([false, false])
})
