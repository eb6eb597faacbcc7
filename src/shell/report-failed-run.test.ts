import { beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api'
import { chapterRunKeywords, maybeChargedText } from '@/api/failure-keywords'
import { openDialogs, type OpenModal } from '@/platform/dialogs'
import { reportFailedRun } from './report-failed-run'

vi.mock('@/api', () => ({ api: { getUserInfo: vi.fn() } }))
const askUser = vi.mocked(api.getUserInfo)
const holds = async () => ({ code: 200 })
const hasEnded = () => Promise.reject({ response: { status: 401 } })
const isLost = () => Promise.reject({ message: '网络' })
const isSilent = () => new Promise<never>(() => {})

beforeEach(() => {
  vi.useFakeTimers()
  askUser.mockReset()
})

test.each([
  ['余额不足', holds, true, 'purchase'],
  ['模型繁忙', holds, true, 'said'],
  ['模型繁忙', isLost, true, 'said'],
  ['模型繁忙', isSilent, true, 'said'],
  ['HTTP 401', hasEnded, true, 'login'],
  ['模型繁忙', holds, false, 'left'],
  ['已取消生成', hasEnded, true, 'said'],
])('%s: %s, still here: %s', async (message, login, isHere, way) => {
  askUser.mockImplementation(login)
  const showMessage = vi.fn()
  const told = reportFailedRun({
    message,
    purchaseKeywords: chapterRunKeywords,
    isWanted: () => isHere,
    showMessage,
  })
  await vi.advanceTimersByTimeAsync(5000)
  expect(await told).toBe(way)
  expect(showMessage.mock.calls).toEqual(way === 'said' ? [[message]] : [])
  expect(openDialogs).toHaveLength(way === 'purchase' ? 1 : 0)
  ;(openDialogs[0] as OpenModal | undefined)?.cancel()
})

test('what may have been paid for stays until it is read, also where the page only says things in passing', async () => {
  askUser.mockImplementation(holds)
  const showMessage = vi.fn()
  await reportFailedRun({
    message: maybeChargedText,
    purchaseKeywords: chapterRunKeywords,
    isWanted: () => true,
    showMessage,
  })
  expect(showMessage).not.toHaveBeenCalled()
  const box = openDialogs[0] as OpenModal
  expect(box.options.content).toBe(maybeChargedText)
  box.cancel()
})
