import { expect, it, vi } from 'vitest'
import { requestClient } from '@/api/request-client'
import { readOrLoadLogin } from './new-password'

it.each([
  ['is read from the reply', 'new', { id: 7 }, { id: 7 }],
  ['is loaded separately if the reply does not contain it', 'new', undefined, { id: 8 }],
  ['stays unknown if the service does not send it', 'unknown', [], undefined],
])('when a reply contains a new login token, the record of the user %s', async (_, token, user, expected) => {
  vi.spyOn(requestClient, 'get').mockImplementation(async (url, { headers } = {}) =>
    headers?.Authorization === 'Bearer new' ? { code: 200, data: { id: 8 } } : Promise.reject(new Error(url)),
  )
  expect(await readOrLoadLogin({ code: 200, data: { token, user } })).toEqual({ token, user: expected })
})
