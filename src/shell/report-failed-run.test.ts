import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { chapterRefusalKeywords, maybeChargedText } from '@/api/failure-keywords'
import { dialogQueue, type QueuedModal } from '@/platform/dialogs'
import { reportFailedRun } from './report-failed-run'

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
  ['a user without enough credits is offered a purchase', '余额不足', loginIsValid, true, 'purchase'],
  ['the user sees the reason', '模型繁忙', loginIsValid, true, 'shown'],
  [
    'the user sees the reason, even if the connection breaks while the app checks the login',
    '模型繁忙',
    loginCheckIsLost,
    true,
    'shown',
  ],
  [
    'the user sees the reason, even if the service does not reply when the app checks the login',
    '模型繁忙',
    loginCheckHangs,
    true,
    'shown',
  ],
  [
    'a user whose login has expired sees no message, because the login page opens',
    'HTTP 401',
    loginHasExpired,
    true,
    'login',
  ],
  ['a user who has left the page sees no message', '模型繁忙', loginIsValid, false, 'left'],
  [
    'a user who has cancelled the writing sees a message about this instead of the login page, even if the login has expired',
    '已取消生成',
    loginHasExpired,
    true,
    'shown',
  ],
])('when AI writing ends without a result, %s', async (_, message, login, isHere, way) => {
  askUser.mockImplementation(login)
  const showMessage = vi.fn()
  const told = reportFailedRun({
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
})

test('the warning that credits may have been charged is an alert, even if the page shows other failures in a toast', async () => {
  askUser.mockImplementation(loginIsValid)
  const showMessage = vi.fn()
  await reportFailedRun({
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
