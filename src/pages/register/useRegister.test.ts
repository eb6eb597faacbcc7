import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { dialogQueue } from '@/platform/dialogs'
import { getStorage, setStorage } from '@/platform/storage'
import { useRegister } from './useRegister'

it.each([
  ['accepted', { code: 200, data: { token: 'new', user: { id: 2 } } }],
  ['refused', { code: 400, msg: '手机号已注册' }],
])(
  'a registration that is %s after the user has left the page neither signs the user in nor opens a dialog',
  async (_, reply) => {
    setStorage('token', 'token of another user')
    const scope = effectScope()
    vi.spyOn(api, 'register').mockImplementation(async () => (scope.stop(), reply))
    const { form, submit } = scope.run(() => useRegister())!
    Object.assign(form, { phone: '13712345678', password: 'moonlit88', code: '123456' })
    Object.assign(form, { agreed: true, isSlideCheckPassed: true })
    await submit()
    expect([getStorage('token'), dialogQueue.length]).toEqual(['token of another user', 0])
  },
)
