import { beforeEach, describe, expect, it, vi } from 'vitest'
import { showModal } from '@/platform/dialogs'
import { definePages, navigateTo, reLaunch, topPage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { alertResult, alertSmsResult, confirmLogin, requireLoginOrLeave, takeStorageOnce } from './dialogs'
import { pageTable } from './page-table'

vi.mock('@/platform/dialogs', () => ({ showModal: vi.fn() }))
const modal = vi.mocked(showModal)
const answer = (confirm: boolean) => modal.mockResolvedValue({ confirm, cancel: !confirm })
const shownText = () => modal.mock.lastCall?.[0].content

definePages(pageTable, Object.fromEntries(pageTable.map(({ path }) => [path, async () => ({ default: {} })])))

beforeEach(() => {
  localStorage.clear()
  modal.mockReset()
  answer(true)
})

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

describe('login gates', () => {
  it('asks only who is signed out', async () => {
    await reLaunch('pages/index/index')
    expect(await confirmLogin('收藏')).toBe(true)
    expect(shownText()).toBe('请先登录后再收藏，是否去登录？')
    expect(topPage()?.entry.path).toBe('pages/login/login')
    setStorage('token', 't')
    modal.mockClear()
    expect(await requireLoginOrLeave()).toBe(true)
    expect(modal).not.toHaveBeenCalled()
  })

  it.each([
    ['the home tab from a lone page', false, false, 'pages/index/index'],
    ['one page back', true, false, 'pages/novels/novels'],
    ['one page back without a question', true, true, 'pages/novels/novels'],
  ])('a declined login leads to %s', async (_, stacked, silent, path) => {
    answer(false)
    await reLaunch(stacked ? 'pages/novels/novels' : 'pages/wallet/wallet')
    if (stacked) await navigateTo('pages/wallet/wallet')
    expect(await requireLoginOrLeave('', { silent })).toBe(false)
    expect(topPage()?.entry.path).toBe(path)
    expect(modal).toHaveBeenCalledTimes(silent ? 0 : 1)
  })
})

it('takes a stored value once, false included', () => {
  setStorage('left', false)
  expect(takeStorageOnce('left')).toBe(false)
  expect(takeStorageOnce('left')).toBe('')
  expect(getStorage('left')).toBe('')
})
