import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { emitAppEvent } from '@/platform/events'
import * as pages from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { minorModeState } from '@/shell/youth-mode/state'
import { pageTable } from '@/shell/page-table'
import CustomTabbar from './CustomTabbar.vue'

const switchTab = vi.spyOn(pages, 'switchTab').mockResolvedValue()
const navigateTo = vi.spyOn(pages, 'navigateTo').mockResolvedValue({} as never)
pages.definePages(pageTable, {})

const mountTabBar = (currentIndex?: number) => mount(CustomTabbar, { props: { currentIndex } })
const labels = (view: ReturnType<typeof mountTabBar>) => view.findAll('.tab').map((tab) => tab.text())

beforeEach(() => vi.clearAllMocks())
afterEach(() => (minorModeState.on = false))

it.each([
  ['no number is shown if there are no unread messages', 0, ''],
  ['99 unread messages are shown as "99"', 99, '99'],
  ['100 unread messages are shown as "99+"', 100, '99+'],
  ['no number is shown if the number of unread messages is unknown', null, ''],
])('in the tab bar, %s', async (_, count, text) => {
  setStorage('unreadCount', '5')
  const view = mountTabBar()
  expect(view.text()).toContain('5')
  emitAppEvent('globalUnreadCountUpdate', { count })
  await flushPromises()
  expect(view.find('.unread').exists() && view.find('.unread').text()).toBe(text || false)
})

it('a tap on a tab opens its page, a tap on the current tab does nothing', async () => {
  const view = mountTabBar(2)
  for (const tab of view.findAll('.tab')) await tab.trigger('click')
  expect(switchTab.mock.calls.flat()).toEqual([
    'pages/index/index',
    'pages/legacy-discover/legacy-discover',
    'pages/vip/vip',
    'pages/profile/profile',
  ])
  expect(view.findAll('[aria-current]').map((tab) => tab.text())).toEqual(['创作中心'])
  expect(mountTabBar(-1).find('[aria-current]').exists()).toBe(false)
})

it('in youth mode the tab bar has only 发现, which opens the articles, and 我的', async () => {
  setStorage('unreadCount', '5')
  const view = mountTabBar(4)
  minorModeState.on = true
  await flushPromises()
  expect(labels(view)).toEqual(['发现', '我的'])
  await view.find('.tab').trigger('click')
  expect(navigateTo).toHaveBeenCalledWith('/pages/discover/discover?tab=article')
  expect(switchTab).not.toHaveBeenCalled()
})
