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
vi.mock('@/shell/dialogs', () => ({
  // The user agrees to each question. Questions that are no longer wanted are not shown, and count as declined.
  showConfirm: async (_: string, { isWanted = () => true } = {}) => isWanted(),
  showAlert: tellAlert,
}))

const checkStatus = vi.mocked(callComicAction)
const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })
const running = { status: 'running' }

beforeEach(() => {
  vi.useFakeTimers()
  checkStatus.mockReset()
})
afterEach(() => void vi.useRealTimers())

type CallBilled = (...order: Parameters<Billing['callBilledComicAction']>) => Promise<unknown>

/**
 * `stored.pages` holds the ids of the pages that the service returns. With `isLoaded`, the list of pages was loaded
 * while it was still empty. `refreshPages` loads it again when the user starts to split the chapter.
 */
function open(
  callBilled: CallBilled,
  stored: { pages: number[] } = { pages: [] },
  { isLoaded = false, refreshPages }: { isLoaded?: boolean; refreshPages?: () => Promise<void> } = {},
) {
  const pages = ref<{ id: number }[]>([])
  const isListed = ref(isLoaded)
  const showEditorMessage = vi.fn()
  const selectPage = vi.fn()
  const listAnew = async () => {
    pages.value = stored.pages.map((id) => ({ id }))
    isListed.value = true
  }
  const scope = effectScope()
  const split = scope.run(() =>
    useStoryboard({
      project: { projectId: ref(1), saveProject: async () => {} } as unknown as Project,
      pages: {
        list: pages,
        isLoaded: isListed,
        reload: listAnew,
        refreshPages: refreshPages ?? listAnew,
        selectPage,
      } as unknown as Pages,
      billing: { callBilledComicAction: callBilled, discardUsedPayment: () => {} } as unknown as Billing,
      showEditorMessage,
    }),
  )!
  const leave = () => scope.stop()
  return { ...split, pages, say: showEditorMessage, selectPage, listAnew, stored, leave }
}
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

it('while a chapter is split into comic shots, the status is checked every 10 seconds, or 5 seconds after an error, and the first page opens at the end', async () => {
  const { startStoryboardSplit, splitInProgress, say, selectPage, stored } = open(
    async () => ({ status: 'pending' }),
    { pages: [] },
    { isLoaded: true },
  )
  checkStatus.mockResolvedValueOnce(running).mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  checkStatus.mockResolvedValue({ status: 'completed', page_count: 3, shot_count: 9 })
  await startStoryboardSplit('ink')
  await later(9)
  expect(checkStatus).toHaveBeenCalledTimes(1)
  await later(1 + 5)
  expect(checkStatus).toHaveBeenCalledTimes(3)
  expect(splitInProgress.value).toBe(true)
  stored.pages = [1, 2, 3]
  await later(5)
  expect(splitInProgress.value).toBe(false)
  expect(say.mock.calls).toEqual([['分镜完成：共 3 页，9 个镜头']])
  expect(selectPage.mock.calls).toEqual([[{ id: 1 }]])
})

it.each([
  [
    'the editor waits while the service is still working',
    [running, { status: 'completed' }],
    [7, 8],
    '分镜完成：共 2 页，0 个镜头',
  ],
  [
    'the new shots are found if the service has already finished',
    [{ status: 'completed', page_count: 2, shot_count: 6 }],
    [7, 8],
    '分镜完成：共 2 页，6 个镜头',
  ],
  [
    'the new shots are found even if the user has left the app meanwhile, and their pages are listed already',
    [{ status: 'completed', page_count: 2, shot_count: 6 }],
    [7, 8],
    '分镜完成：共 2 页，6 个镜头',
    true,
  ],
  [
    'the shots of an earlier attempt are not mistaken for new ones',
    [{ status: 'completed', page_count: 1 }],
    [1],
    '分镜失败：HTTP 504',
  ],
  [
    'the user is told that the splitting failed if the service knows nothing about the request',
    [{}],
    [1],
    '分镜失败：HTTP 504',
  ],
  [
    'the user is told the reason if the service could not split the chapter',
    [{ status: 'failed', error: '章节太短' }],
    [1],
    '分镜失败：章节太短',
  ],
])(
  'if the reply to the request to split a chapter into comic shots is lost, %s',
  async (_, replies, found, text, isListed = false) => {
    const stored = { pages: [1] }
    const { startStoryboardSplit, say, listAnew } = open(async () => {
      stored.pages = found
      if (isListed) await listAnew()
      throw lost
    }, stored)
    checkStatus.mockResolvedValue({})
    await listAnew()
    await nextTick()
    checkStatus.mockReset()
    checkStatus.mockRejectedValueOnce(lost)
    replies.forEach((reply) => checkStatus.mockResolvedValueOnce(reply))
    void startStoryboardSplit('ink')
    await later(30)
    expect(say.mock.calls).toEqual([[text]])
  },
)

it.each([
  ['right away', { page_count: 2, shot_count: 5 }, '分镜完成：共 2 页，5 个镜头', 0],
  ['in a background task', { task_id: 't', status: 'completed' }, '分镜完成：共 1 页，0 个镜头', 1],
])(
  'the user is told how many comic shots a chapter was split into if the service finishes %s',
  async (_, reply, text, asked) => {
    const { startStoryboardSplit, say } = open(async () => reply, { pages: [1] }, { isLoaded: true })
    checkStatus.mockResolvedValue({ status: 'completed' })
    await startStoryboardSplit('ink')
    expect(checkStatus).toHaveBeenCalledTimes(asked)
    await later(0)
    expect(say.mock.calls).toEqual([[text]])
  },
)

it.each([
  ['the user declined the price (a message says so)', '已取消', ['分镜失败：已取消'], []],
  ['the user chose to wait for the previous request (no message is shown)', '已取消生成', [], []],
  [
    'the payment got no reply (an alert says that the user may have been charged)',
    maybeChargedText,
    [],
    [maybeChargedText],
  ],
])('a chapter is not split into comic shots if %s', async (_, message, said, boxes) => {
  const { startStoryboardSplit, isStartingSplit, say } = open(() =>
    Promise.reject(createApiError({ message })),
  )
  checkStatus.mockResolvedValue({})
  await startStoryboardSplit('ink')
  expect(isStartingSplit.value).toBe(false)
  expect([say.mock.calls.flat(), tellAlert.mock.calls.flat()]).toEqual([said, boxes])
})

it('a user who leaves the editor while the drawing style is being saved is not asked whether to replace the comic pages', async () => {
  const callBilled = vi.fn(async () => ({}))
  const { startStoryboardSplit, listAnew, leave } = open(callBilled, { pages: [1] })
  checkStatus.mockResolvedValue({})
  await listAnew()
  const started = startStoryboardSplit('ink')
  leave()
  await started
  expect(callBilled).not.toHaveBeenCalled()
})

it('if the editor opens while a chapter is being split into comic shots, it selects the first page once the splitting has ended, even if the service reports no outcome', async () => {
  const { listAnew, splitInProgress, selectPage, stored } = open(async () => ({}))
  checkStatus.mockResolvedValue({ splitting: 1 })
  await listAnew()
  await later(0)
  expect(splitInProgress.value).toBe(true)
  expect(checkStatus).toHaveBeenCalledTimes(1)
  await later(10)
  expect(checkStatus).toHaveBeenCalledTimes(2)
  checkStatus.mockResolvedValue({ splitting: 0 })
  stored.pages = [1]
  await later(10)
  expect(selectPage.mock.calls).toEqual([[{ id: 1 }]])
})

it.each([
  ['the first status request fails', [lost, running, { status: 'completed' }]],
  ['the splitting ends just after the empty list of pages was loaded', [{ status: 'completed' }]],
])(
  'if the editor opens again while a chapter is being split into comic shots, the new pages appear, even if %s',
  async (_, replies) => {
    const { pages, listAnew, stored } = open(async () => ({}))
    for (const reply of replies)
      if (reply === lost) checkStatus.mockRejectedValueOnce(reply)
      else checkStatus.mockResolvedValueOnce(reply)
    await listAnew()
    stored.pages = [1]
    await later(20)
    expect(pages.value).toEqual([{ id: 1 }])
  },
)

it('the waiting screen for splitting a chapter disappears while the user is asked to agree to the price once more', async () => {
  const { startStoryboardSplit, splitInProgress } = open(async (_, __, options) => {
    options!.onAgreed!()
    expect(splitInProgress.value).toBe(true)
    options!.onWaitingFor?.('user')
    return new Promise<never>(() => {})
  })
  void startStoryboardSplit('ink')
  await later(0)
  expect(splitInProgress.value).toBe(false)
})

it('the user is told only once that the comic shots are ready, even if they have left the app while the service was splitting the chapter', async () => {
  let sendReply!: (reply: unknown) => void
  const { startStoryboardSplit, resume, say } = open(
    (_, __, options) => {
      options!.onAgreed!()
      return new Promise((resolve) => (sendReply = resolve))
    },
    { pages: [1] },
    { isLoaded: true },
  )
  checkStatus.mockResolvedValueOnce(running).mockResolvedValue({ status: 'completed' })
  void startStoryboardSplit('ink')
  await later(0)
  resume()
  await later(10)
  sendReply({ page_count: 1, shot_count: 3 })
  await later(10)
  expect(say.mock.calls).toEqual([['分镜完成：共 1 页，3 个镜头']])
})

it.each([
  ['cannot be loaded again', () => Promise.reject(lost)],
  ['takes too long to load again', () => new Promise<never>(() => {})],
])('a chapter can be split into comic shots even if the list of pages %s', async (_, refreshPages) => {
  const callBilled = vi.fn(async () => ({}))
  const { startStoryboardSplit } = open(callBilled, { pages: [] }, { isLoaded: true, refreshPages })
  void startStoryboardSplit('ink')
  await later(3)
  expect(callBilled).toHaveBeenCalledOnce()
})
