import { expect, it, vi } from 'vitest'
import { navigateTo } from '@/platform/pages'
import { openExternal } from '@/platform/system'
import { openFromCommunity } from './open-from-community'

vi.mock('@/platform/pages', async (actual) => ({
  ...(await actual<object>()),
  navigateTo: vi.fn(async () => {}),
}))
vi.mock('@/platform/system', async (actual) => ({ ...(await actual<object>()), openExternal: vi.fn() }))

it.each([
  [{ target: 'profile', userId: '12' }, '/pages/user-profile/user-profile'],
  [{ target: 'profile', userId: '0' }],
  [{ target: 'profile', userId: 1.5 }],
  [{ target: 'calls-search' }, '/pages/search/search'],
  [{ target: 'activity-link', url: 'HTTPS://elsewhere.example/a' }, '/pages/webview/webview'],
  [{ target: 'activity-link', url: 'tel:10086' }],
  [{ target: 'activity-link', url: 'javascript:alert(1)' }],
  [{ target: 'activity-link' }],
])(
  'the message %j from the community opens a page if it names a valid user id, the search for calls for submissions or a web address, and otherwise nothing',
  (message, page = undefined) => {
    vi.mocked(navigateTo).mockClear()
    openFromCommunity(message)
    expect(vi.mocked(navigateTo).mock.calls[0]?.[0]).toBe(page)
    expect(openExternal).not.toHaveBeenCalled()
  },
)
