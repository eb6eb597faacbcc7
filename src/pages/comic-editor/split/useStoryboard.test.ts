import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { maybeChargedText } from '@/api/failure-keywords'
import { createApiError } from '@/api/request-client'
import { callComicAction } from '../calls/comic-action'
import type { Billing } from '../calls/useBilling'
import type { Project } from '../frame/useProject'
import type { Pages } from '../page-list/usePages'
import { useStoryboard } from './useStoryboard'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))
const tellAlert = vi.hoisted(() => vi.fn())
vi.mock('@/shell/dialogs', () => ({ showConfirm: async () => true, showAlert: tellAlert }))

const status = vi.mocked(callComicAction)
const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })
const running = { status: 'running' }

beforeEach(() => {
  vi.useFakeTimers()
  status.mockReset()
})
afterEach(() => void vi.useRealTimers())

type Order = (...order: Parameters<Billing['callBilledComicAction']>) => Promise<unknown>

/** With what the service has when it is asked for its pages: ids. */
function open(order: Order, stored: { pages: number[] } = { pages: [] }) {
  const pages = ref<{ id: number }[]>([])
  const isListed = ref(false)
  const showMessage = vi.fn()
  const selectPage = vi.fn()
  const listAnew = async () => {
    pages.value = stored.pages.map((id) => ({ id }))
    isListed.value = true
  }
  const split = effectScope().run(() =>
    useStoryboard({
      project: { projectId: ref(1), saveProject: async () => {} } as unknown as Project,
      pages: { list: pages, isLoaded: isListed, reload: listAnew, selectPage } as unknown as Pages,
      billing: { callBilledComicAction: order, clearPayment: () => {} } as unknown as Billing,
      showMessage,
    }),
  )!
  return { ...split, say: showMessage, selectPage, listAnew, stored }
}
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

it('is asked for every 10 seconds, after a failure in 5, and its first page opens when it ends', async () => {
  const { startStoryboardSplit, isBusy, say, selectPage, stored } = open(async () => ({ status: 'pending' }))
  status.mockResolvedValueOnce(running).mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  status.mockResolvedValue({ status: 'completed', page_count: 3, shot_count: 9 })
  await startStoryboardSplit('ink')
  await later(9)
  expect(status).toHaveBeenCalledTimes(1)
  await later(1 + 5)
  expect(status).toHaveBeenCalledTimes(3)
  expect(isBusy.value).toBe(true)
  stored.pages = [1, 2, 3]
  await later(5)
  expect(isBusy.value).toBe(false)
  expect(say.mock.calls).toEqual([['分镜完成：共 3 页，9 个镜头']])
  expect(selectPage.mock.calls).toEqual([[{ id: 1 }]])
})

it.each([
  ['it runs and ends', [running, { status: 'completed' }], [7, 8], '分镜完成：共 2 页，0 个镜头'],
  [
    'it is done already',
    [{ status: 'completed', page_count: 2, shot_count: 6 }],
    [7, 8],
    '分镜完成：共 2 页，6 个镜头',
  ],
  ['only an older one was', [{ status: 'completed', page_count: 1 }], [1], '分镜失败：HTTP 504'],
  ['nothing is known of it', [{}], [1], '分镜失败：HTTP 504'],
  ['it has failed', [{ status: 'failed', error: '章节太短' }], [1], '分镜失败：章节太短'],
])('a start without an answer is looked for: %s', async (_, replies, found, text) => {
  const { startStoryboardSplit, say, listAnew, stored } = open(() => Promise.reject(lost), { pages: [1] })
  status.mockResolvedValue({})
  await listAnew()
  await nextTick()
  status.mockReset()
  status.mockRejectedValueOnce(lost)
  replies.forEach((reply) => status.mockResolvedValueOnce(reply))
  void startStoryboardSplit('ink')
  stored.pages = found
  await later(30)
  expect(say.mock.calls).toEqual([[text]])
})

it.each([
  ['at once', { page_count: 2, shot_count: 5 }, '分镜完成：共 2 页，5 个镜头', 0],
  ['as a task', { task_id: 't', status: 'completed' }, '分镜完成：共 1 页，0 个镜头', 1],
])('one that is answered %s', async (_, reply, text, asked) => {
  const { startStoryboardSplit, say, stored } = open(async () => reply)
  stored.pages = [1]
  status.mockResolvedValue({ status: 'completed' })
  await startStoryboardSplit('ink')
  expect(status).toHaveBeenCalledTimes(asked)
  await later(0)
  expect(say.mock.calls).toEqual([[text]])
})

it.each([
  ['its price was declined', '已取消', ['分镜失败：已取消'], []],
  ['its author would rather wait for the last one', '已取消生成', [], []],
  ['it may have been paid for', maybeChargedText, [], [maybeChargedText]],
])('one that was never sent: %s', async (_, message, said, boxes) => {
  const { startStoryboardSplit, isStarting, say } = open(() => Promise.reject(createApiError({ message })))
  status.mockResolvedValue({})
  await startStoryboardSplit('ink')
  expect(isStarting.value).toBe(false)
  expect([say.mock.calls.flat(), tellAlert.mock.calls.flat()]).toEqual([said, boxes])
})

it('one that runs already is waited for once, and its first page opens though nobody says how it has ended', async () => {
  const { listAnew, isBusy, selectPage, stored } = open(async () => ({}))
  status.mockResolvedValue({ splitting: 1 })
  await listAnew()
  await later(0)
  expect(isBusy.value).toBe(true)
  expect(status).toHaveBeenCalledTimes(1)
  await later(10)
  expect(status).toHaveBeenCalledTimes(2)
  status.mockResolvedValue({ splitting: 0 })
  stored.pages = [1]
  await later(10)
  expect(selectPage.mock.calls).toEqual([[{ id: 1 }]])
})

it('a price that is asked after all has no wait behind it', async () => {
  const { startStoryboardSplit, isBusy } = open(async (_, __, options) => {
    options!.onAgreed!()
    expect(isBusy.value).toBe(true)
    options!.onWaitingFor?.('author')
    return new Promise<never>(() => {})
  })
  void startStoryboardSplit('ink')
  await later(0)
  expect(isBusy.value).toBe(false)
})
