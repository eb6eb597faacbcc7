import { beforeEach, describe, expect, it, vi } from 'vitest'
import { showModal } from '@/platform/dialogs'
import { alertResult, alertSmsResult } from './dialogs'

vi.mock('@/platform/dialogs', () => ({ showModal: vi.fn() }))
const modal = vi.mocked(showModal)
const shownText = () => modal.mock.lastCall?.[0].content

beforeEach(() => void modal.mockReset().mockResolvedValue({ confirm: true, cancel: false }))

describe('the alert about the result of a request', () => {
  it.each([
    [
      'shows the usual text after a success, even if the reply contains a text of its own',
      { code: 200, msg: '已存' },
      true,
      '操作成功',
    ],
    [
      'reports a success if the success code is inside of `data`, even as text',
      { data: { code: '200' } },
      true,
      '操作成功',
    ],
    ['shows the reason of a refusal', { code: 400, msg: ' 余额不足 ' }, false, '余额不足'],
    [
      'shows the reason of a failed request',
      { response: { status: 500, data: { msg: '维护中' } } },
      false,
      '维护中',
    ],
    [
      'shows the field `msg` rather than `message`, even if `msg` is inside of `data`',
      { message: 'x', data: { msg: '先' } },
      false,
      '先',
    ],
    [
      'shows a general text in place of the technical message of a timeout',
      { message: 'Request TIMEOUT' },
      false,
      '操作失败，请稍后重试',
    ],
    [
      'shows a general text in place of a bare HTTP status',
      { message: 'http 502' },
      false,
      '操作失败，请稍后重试',
    ],
    ['shows a general text if there is no reply', undefined, false, '操作失败，请稍后重试'],
  ])('%s', (_, result, succeeded, text) => {
    expect(alertResult(result)).toBe(succeeded)
    expect(shownText()).toBe(text)
  })

  it('says that an SMS code was sent, or shows the error text chosen by the page if sending failed', () => {
    alertSmsResult({ code: 200 })
    expect(shownText()).toBe('验证码已发送到您的手机，请注意查收')
    alertSmsResult(null, { failedText: '换个号码' })
    expect(shownText()).toBe('换个号码')
  })
})
