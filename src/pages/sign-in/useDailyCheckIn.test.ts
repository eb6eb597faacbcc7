import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { useDailyCheckIn } from './useDailyCheckIn'

vi.mock('@/api', () => ({ api: { signInToday: vi.fn(), getSignInStatus: vi.fn() } }))
vi.mock('@/platform/dialogs', () => ({ showToast: vi.fn() }))
vi.mock('@/platform/page-hooks', () => ({ onShow: vi.fn() }))

it('a check-in whose reply was lost is not reported as failed if the user leaves the page before the app knows the result', async () => {
  let sendStatus!: (reply: ApiReply) => void
  vi.mocked(api.signInToday).mockRejectedValue({ message: '', isReplyLost: true })
  vi.mocked(api.getSignInStatus).mockReturnValue(new Promise((resolve) => (sendStatus = resolve)))
  const page = effectScope()
  const checkingIn = page.run(() => useDailyCheckIn(vi.fn()))!.checkIn()
  await vi.waitFor(() => expect(api.getSignInStatus).toHaveBeenCalled())
  page.stop()
  sendStatus({ code: 200, data: { today_signed: true } })
  await checkingIn
  expect(showToast).toHaveBeenCalledExactlyOnceWith('网络中断，暂时无法确认结果，请稍后查看')
})
