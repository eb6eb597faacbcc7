import { expect, it, vi } from 'vitest'
import { requestClient } from '@/api/request-client'
import { readOrLoadLogin } from './new-password'

it.each([
  ['the profile of the user is taken from this reply', 'new', { id: 7 }, { id: 7 }],
  ['the profile of the user is loaded separately if this reply contains none', 'new', undefined, { id: 8 }],
  ['the login is accepted even if the profile of the user cannot be loaded', 'unknown', [], undefined],
])('when the app reads a login from a reply of the service, %s', async (_, token, user, expected) => {
  vi.spyOn(requestClient, 'get').mockImplementation(async (url, { headers } = {}) =>
    headers?.Authorization === 'Bearer new' ? { code: 200, data: { id: 8 } } : Promise.reject(new Error(url)),
  )
  expect(await readOrLoadLogin({ code: 200, data: { token, user } })).toEqual({ token, user: expected })
})
