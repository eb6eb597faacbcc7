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
  ['can open the profile of a user', { target: 'profile', userId: '12' }, '/pages/user-profile/user-profile'],
  ['cannot open a profile if it sends 0 as the user id', { target: 'profile', userId: '0' }],
  [
    'cannot open a profile if the user id that it sends is not a whole number',
    { target: 'profile', userId: 1.5 },
  ],
  ['can open the search for calls for submissions', { target: 'calls-search' }, '/pages/search/search'],
  [
    'can open the web page of an activity',
    { target: 'activity-link', url: 'HTTPS://elsewhere.example/a' },
    '/pages/webview/webview',
  ],
  [
    'cannot start a phone call by sending a phone number as the link of an activity',
    { target: 'activity-link', url: 'tel:10086' },
  ],
  [
    'cannot run code by sending it as the link of an activity',
    { target: 'activity-link', url: 'javascript:alert(1)' },
  ],
  ['opens nothing if it sends no address for the link of an activity', { target: 'activity-link' }],
])(
  'the web page of the writing community, which is shown inside the app, %s',
  (_, message, page = undefined) => {
    vi.mocked(navigateTo).mockClear()
    openFromCommunity(message)
    expect(vi.mocked(navigateTo).mock.calls[0]?.[0]).toBe(page)
    expect(openExternal).not.toHaveBeenCalled()
  },
)
