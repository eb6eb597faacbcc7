import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { chapterRefusalKeywords, maybeChargedText } from '@/api/failure-keywords'
import { dialogQueue, type QueuedModal } from '@/platform/dialogs'
import { reportPaidFailure } from './report-paid-failure'

vi.mock('@/api', () => ({ api: { getUserInfo: vi.fn() } }))
const askUser = vi.mocked(api.getUserInfo)
const loginIsValid = async () => ({ code: 200 })
const loginHasExpired = () => Promise.reject({ response: { status: 401 } })
const loginCheckIsLost = () => Promise.reject({ message: '网络' })
const loginCheckHangs = () => new Promise<never>(() => {})

beforeEach(() => {
  vi.useFakeTimers()
  askUser.mockReset()
})

test.each([
  ['余额不足', loginIsValid, true, 'purchase'],
  ['模型繁忙', loginIsValid, true, 'shown'],
  ['模型繁忙', loginCheckIsLost, true, 'shown'],
  ['模型繁忙', loginCheckHangs, true, 'shown'],
  ['HTTP 401', loginHasExpired, true, 'login'],
  ['模型繁忙', loginIsValid, false, 'left'],
  ['已取消生成', loginHasExpired, true, 'shown'],
])(
  'the user learns why AI writing has failed, unless the page was left: message $0, $1, page still open: $2',
  async (message, login, isHere, way) => {
    askUser.mockImplementation(login)
    const showMessage = vi.fn()
    const told = reportPaidFailure({
      message,
      purchaseKeywords: chapterRefusalKeywords,
      isWanted: () => isHere,
      showMessage,
    })
    await vi.advanceTimersByTimeAsync(5000)
    expect(await told).toBe(way)
    expect(showMessage.mock.calls).toEqual(way === 'shown' ? [[message]] : [])
    expect(dialogQueue).toHaveLength(way === 'purchase' ? 1 : 0)
    ;(dialogQueue[0] as QueuedModal | undefined)?.cancel()
  },
)

test('the warning that credits may have been charged is an alert, even if the page shows other failures in a toast', async () => {
  askUser.mockImplementation(loginIsValid)
  const showMessage = vi.fn()
  await reportPaidFailure({
    message: maybeChargedText,
    purchaseKeywords: chapterRefusalKeywords,
    isWanted: () => true,
    showMessage,
  })
  expect(showMessage).not.toHaveBeenCalled()
  const box = dialogQueue[0] as QueuedModal
  expect(box.options.content).toBe(maybeChargedText)
  box.cancel()
})
