import { expect, it, vi } from 'vitest'
import { requestClient } from '@/api/request-client'
import { readOrLoadLogin } from './new-password'

it.each([
  ['is taken from the reply to the login', 'new', { id: 7 }, { id: 7 }],
  ['is loaded with a second request if the reply to the login lacks it', 'new', undefined, { id: 8 }],
  ['is missing if the reply to the login lacks it and the second request fails', 'unknown', [], undefined],
])('after the user has signed in, the profile of the user %s', async (_, token, user, expected) => {
  vi.spyOn(requestClient, 'get').mockImplementation(async (url, { headers } = {}) =>
    headers?.Authorization === 'Bearer new' ? { code: 200, data: { id: 8 } } : Promise.reject(new Error(url)),
  )
  expect(await readOrLoadLogin({ code: 200, data: { token, user } })).toEqual({ token, user: expected })
})
