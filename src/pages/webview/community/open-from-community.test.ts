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
  ['opens the profile of a user', { target: 'profile', userId: '12' }, '/pages/user-profile/user-profile'],
  ['opens no profile if the user id is 0', { target: 'profile', userId: '0' }],
  ['opens no profile if the user id is not a whole number', { target: 'profile', userId: 1.5 }],
  ['opens the search for calls for submissions', { target: 'calls-search' }, '/pages/search/search'],
  [
    'opens the web page of an activity',
    { target: 'activity-link', url: 'HTTPS://elsewhere.example/a' },
    '/pages/webview/webview',
  ],
  ['cannot start a phone call with the link of an activity', { target: 'activity-link', url: 'tel:10086' }],
  ['cannot run code with the link of an activity', { target: 'activity-link', url: 'javascript:alert(1)' }],
  ['opens nothing if the link of an activity has no address', { target: 'activity-link' }],
])('a message from the writing community %s', (_, message, page = undefined) => {
  vi.mocked(navigateTo).mockClear()
  openFromCommunity(message)
  expect(vi.mocked(navigateTo).mock.calls[0]?.[0]).toBe(page)
  expect(openExternal).not.toHaveBeenCalled()
})
