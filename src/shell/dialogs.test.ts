import { beforeEach, describe, expect, it, vi } from 'vitest'
import { showModal } from '@/platform/dialogs'
import { alertResult, alertSmsResult } from './dialogs'

vi.mock('@/platform/dialogs', () => ({ showModal: vi.fn() }))
const modal = vi.mocked(showModal)
const shownText = () => modal.mock.lastCall?.[0].content

beforeEach(() => void modal.mockReset().mockResolvedValue({ confirm: true, cancel: false }))

describe('alertResult', () => {
  it.each([
    ['a success in its own words', { code: 200, msg: '已存' }, true, '操作成功'],
    ['a success given as text, one level down', { data: { code: '200' } }, true, '操作成功'],
    ['a refusal', { code: 400, msg: ' 余额不足 ' }, false, '余额不足'],
    ['a failed request', { response: { status: 500, data: { msg: '维护中' } } }, false, '维护中'],
    ['msg of any level before message', { message: 'x', data: { msg: '先' } }, false, '先'],
    ['a time-out', { message: 'Request TIMEOUT' }, false, '操作失败，请稍后重试'],
    ['a bare status', { message: 'http 502' }, false, '操作失败，请稍后重试'],
    ['nothing', undefined, false, '操作失败，请稍后重试'],
  ])('%s', (_, result, succeeded, text) => {
    expect(alertResult(result)).toBe(succeeded)
    expect(shownText()).toBe(text)
  })

  it('keeps the texts of a code by SMS unless the caller has others', () => {
    alertSmsResult({ code: 200 })
    expect(shownText()).toBe('验证码已发送到您的手机，请注意查收')
    alertSmsResult(null, { fallback: '换个号码' })
    expect(shownText()).toBe('换个号码')
  })
})
