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
  [
    'the profile of a user, that page opens',
    { target: 'profile', userId: '12' },
    '/pages/user-profile/user-profile',
  ],
  ['a profile with the user id 0, nothing opens', { target: 'profile', userId: '0' }],
  ['a profile whose user id is not a whole number, nothing opens', { target: 'profile', userId: 1.5 }],
  [
    'the search for calls for submissions, that page opens',
    { target: 'calls-search' },
    '/pages/search/search',
  ],
  [
    'a link to another web page, this opens inside the app',
    { target: 'activity-link', url: 'HTTPS://elsewhere.example/a' },
    '/pages/webview/webview',
  ],
  ['a link to a phone number, no call is started', { target: 'activity-link', url: 'tel:10086' }],
  [
    'a link that contains code, the code does not run',
    { target: 'activity-link', url: 'javascript:alert(1)' },
  ],
  ['a link without an address, nothing opens', { target: 'activity-link' }],
])('if the web page of the writing community asks the app to open %s', (_, message, page = undefined) => {
  vi.mocked(navigateTo).mockClear()
  openFromCommunity(message)
  expect(vi.mocked(navigateTo).mock.calls[0]?.[0]).toBe(page)
  expect(openExternal).not.toHaveBeenCalled()
})
