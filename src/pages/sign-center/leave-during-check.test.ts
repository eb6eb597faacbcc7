import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { storeLogin } from '@/shell/session'
import { useIdentityCheck } from './identity/useIdentityCheck'
import { showLongToast } from './show-long-toast'
import { useSigning } from './useSigning'

vi.mock('@/platform/page-hooks', () => ({ onShow: vi.fn(), onHide: vi.fn() }))
vi.mock('./show-long-toast')

const lostReply = { message: '', isReplyLost: true }

it.each([
  [
    'an application for a contract',
    vi.spyOn(api, 'applySign'),
    vi.spyOn(api, 'getMySignStatus'),
    () => useSigning().applyForContract(),
  ],
  [
    'an identity check',
    vi.spyOn(api, 'submitBank4'),
    vi.spyOn(api, 'getVerifyStatus'),
    () => {
      const identity = useRemoteValue(api.getVerifyStatus, (status) => status)
      identity.setValue({ verify_status: 0 })
      const check = useIdentityCheck(identity, vi.fn())
      Object.assign(check.form.value, {
        real_name: '沈听澜',
        id_card: '11010119900307001X',
        bank_card: '6222020000000187',
        bank_phone: '13900000000',
        agree: true,
      })
      return check.submit()
    },
  ],
])(
  '%s whose reply was lost is not reported as failed if the user leaves the page before the app knows the result',
  async (_, send, loadStatus, start) => {
    storeLogin('token', { id: 1 })
    send.mockRejectedValue(lostReply)
    let sendStatus!: (reply: ApiReply) => void
    loadStatus.mockReturnValue(new Promise((resolve) => (sendStatus = resolve)))
    vi.mocked(showLongToast).mockClear()
    const page = effectScope()
    const ended = page.run(start)
    await vi.waitFor(() => expect(loadStatus).toHaveBeenCalled())
    page.stop()
    sendStatus({ code: 200, data: { verify_status: 1, stage: 2 } })
    await ended
    expect(showLongToast).toHaveBeenCalledExactlyOnceWith('网络中断，暂时无法确认结果，请稍后查看')
  },
)
