import { beforeEach, expect, it, vi } from 'vitest'
import { showModal } from '@/platform/dialogs'
import { definePages, navigateTo, reLaunch, topPage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { confirmLogin, requireLoginOrLeave } from './login-gates'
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

it('guests are asked to log in, signed-in users are not', async () => {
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
  [
    'who declines to log in is taken to the home tab if no other page is open',
    false,
    false,
    'pages/index/index',
  ],
  ['who declines to log in is taken back to the previous page', true, false, 'pages/novels/novels'],
  [
    'is taken back to the previous page without a question if the page uses the option `silent`',
    true,
    true,
    'pages/novels/novels',
  ],
])('on a page that needs a login, a guest %s', async (_, stacked, silent, path) => {
  answer(false)
  await reLaunch(stacked ? 'pages/novels/novels' : 'pages/wallet/wallet')
  if (stacked) await navigateTo('pages/wallet/wallet')
  expect(await requireLoginOrLeave('', { silent })).toBe(false)
  expect(topPage()?.entry.path).toBe(path)
  expect(modal).toHaveBeenCalledTimes(silent ? 0 : 1)
})
