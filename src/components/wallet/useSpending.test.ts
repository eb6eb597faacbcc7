import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { createApiError } from '@/api/request-client'
import { setStorage } from '@/platform/storage'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { useSpending } from './useSpending'

vi.mock('@/shell/dialogs', () => ({ showAlert: vi.fn(), showConfirm: vi.fn() }))
const silence = createApiError({ message: '网络', isReplyLost: true })
const refusal = createApiError({ message: '记录暂不开放', code: 403, response: { status: 403 } })

const loadRecordIds = vi.fn<() => Promise<string[]>>()
const send = vi.fn()
function page() {
  const scope = effectScope()
  const words = {
    refusalText: '',
    noReplyText: '失败',
    unknownOutcomeText: '未知',
    earlierSuccessText: '上一笔已成功',
  }
  const { spend } = scope.run(() =>
    useSpending<{ points: number }>({
      storageName: 'spent',
      send,
      loadRecordIds,
      texts: { successText: () => '成功', ...words },
    }),
  )!
  return { spend: () => spend({ points: 20 }), leave: () => scope.stop() }
}

beforeEach(() => {
  vi.resetAllMocks()
  localStorage.clear()
  setStorage('user', { id: 1 })
  setStorage('token', 'one')
  send.mockRejectedValueOnce(silence).mockResolvedValue({ code: 200 })
})

it.each<[string, () => void]>([
  [
    'the earlier orders could not be loaded before it',
    () => loadRecordIds.mockRejectedValueOnce(silence).mockResolvedValue([]),
  ],
  ['the service refuses to send the list of orders', () => loadRecordIds.mockRejectedValue(refusal)],
])(
  'if the reply to a purchase was lost and %s, the app cannot tell whether it succeeded, and asks the user before buying again',
  async (_, prepare) => {
    prepare()
    const { spend, leave } = page()
    await spend()
    vi.mocked(showConfirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
    expect(await spend()).toBeUndefined()
    expect(send).toHaveBeenCalledOnce()
    expect(await spend()).toEqual({})
    expect(showAlert).toHaveBeenLastCalledWith('成功')
    leave()
  },
)

it('after a lost reply to a purchase, nothing is bought again as long as the list of orders cannot be loaded', async () => {
  loadRecordIds.mockResolvedValueOnce([]).mockRejectedValue(silence)
  const { spend, leave } = page()
  await spend()
  expect(await spend()).toBeUndefined()
  expect(showConfirm).not.toHaveBeenCalled()
  expect(showAlert).toHaveBeenLastCalledWith('未知')
  expect(send).toHaveBeenCalledOnce()
  leave()
})
