import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import PageStack from '@/platform/PageStack.vue'
import { definePages, navigateTo, reLaunch, setAppVisible, topPage } from '@/platform/pages'
import { openInAppBrowser } from '@/platform/system'
import WebView from '../webview.vue'

vi.mock('@/platform/system', async (actual) => ({ ...(await actual<object>()), openInAppBrowser: vi.fn() }))
const browse = vi.mocked(openInAppBrowser!)

definePages(
  [
    { path: 'pages/index/index', title: '', tabIndex: 0 },
    { path: 'pages/webview/webview', title: '' },
  ],
  {
    'pages/index/index': async () => ({ default: { render: () => null } }),
    'pages/webview/webview': async () => ({ default: WebView }),
  },
)

it('on phones, a link to another site opens in a browser window, and closing that window leads back to the previous page', async () => {
  let close!: () => void
  browse.mockRejectedValueOnce(new Error('Unable to display URL'))
  browse.mockReturnValueOnce(new Promise((resolve) => (close = resolve)))
  const app = mount(PageStack)
  await reLaunch('pages/index/index')
  await navigateTo('pages/webview/webview', { url: 'https://elsewhere.example/付款?b=1' })
  await flushPromises()
  await app.find('.wait button').trigger('click')
  expect(browse).toHaveBeenLastCalledWith('https://elsewhere.example/%E4%BB%98%E6%AC%BE?b=1')
  expect(app.find('iframe').exists()).toBe(false)

  setAppVisible(false)
  close()
  await flushPromises()
  expect(topPage()?.entry.path).toBe('pages/webview/webview')
  setAppVisible(true)
  await flushPromises()
  expect(topPage()?.entry.path).toBe('pages/index/index')
})
