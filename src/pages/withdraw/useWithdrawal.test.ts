import { effectScope } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { setStorage } from '@/platform/storage'

const withdrawals = vi.hoisted((): { id: number }[] => [])
const createWithdrawal = vi.hoisted(() =>
  vi.fn(async () => ({ code: 200, data: { id: withdrawals.push({ id: withdrawals.length }) } })),
)
const getWithdrawals = vi.hoisted(() =>
  vi.fn(async () => ({ code: 200, data: { list: [...withdrawals], total: withdrawals.length } })),
)
vi.mock('@/api', () => ({
  api: {
    getWithdrawals,
    precheckWithdrawal: async () => ({ code: 200, data: { requires_verification: false } }),
    createWithdrawal,
  },
}))

const request = { amount: '20', bank_card_id: 1 }
const earlierFoundMessage = { text: '上一笔提现已提交，请在提现记录中查看', success: true }

/** Opens the page as if the app had just been started. */
async function openPage() {
  vi.resetModules()
  const { useWithdrawal } = await import('./useWithdrawal')
  const page = effectScope()
  const showMessage = vi.fn()
  const withdrawal = page.run(() => useWithdrawal({ showMessage, onAccepted: vi.fn() }))!
  return { page, showMessage, withdrawal }
}

beforeEach(() => {
  withdrawals.length = 0
  setStorage('token', 't')
  setStorage('user', { id: 1 })
})

it('a withdrawal is not sent twice if the user left the page and the app was closed before the user saw the message', async () => {
  const { page, showMessage, withdrawal } = await openPage()
  const accept = createWithdrawal.getMockImplementation()!
  createWithdrawal.mockImplementationOnce(() => {
    page.stop()
    return accept()
  })
  await withdrawal.submit(request)
  expect(withdrawals).toHaveLength(1)
  expect(showMessage).not.toHaveBeenCalled()

  const restarted = await openPage()
  await restarted.withdrawal.submit(request)
  expect(restarted.showMessage).toHaveBeenCalledWith(earlierFoundMessage)
  expect(withdrawals).toHaveLength(1)

  await restarted.withdrawal.submit(request)
  await restarted.withdrawal.submit(request)
  expect(withdrawals).toHaveLength(3)
})

it('a withdrawal whose reply was lost is not sent again if the user leaves the page while the app looks for it', async () => {
  const { page, withdrawal } = await openPage()
  createWithdrawal.mockImplementationOnce(() => {
    withdrawals.push({ id: 0 })
    return Promise.reject({ isReplyLost: true })
  })
  await withdrawal.submit(request)
  const loadWithdrawals = getWithdrawals.getMockImplementation()!
  getWithdrawals.mockImplementationOnce(() => {
    page.stop()
    return loadWithdrawals()
  })
  await withdrawal.submit(request)

  const reopened = await openPage()
  await reopened.withdrawal.submit(request)
  expect(reopened.showMessage).toHaveBeenCalledExactlyOnceWith(earlierFoundMessage)
  expect(withdrawals).toHaveLength(1)
})
