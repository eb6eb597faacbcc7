import { expect, it, vi } from 'vitest'
import { requestClient } from '@/api/request-client'
import { loginIn } from './new-password'

it.each([
  ['brings', 'new', { id: 7 }, { id: 7 }],
  ['lacks', 'new', undefined, { id: 8 }],
  ['lacks, and nobody knows,', 'unknown', [], undefined],
])('the user whom a login %s', async (_, token, user, known) => {
  vi.spyOn(requestClient, 'get').mockImplementation(async (url, { headers } = {}) =>
    headers?.Authorization === 'Bearer new' ? { code: 200, data: { id: 8 } } : Promise.reject(new Error(url)),
  )
  expect(await loginIn({ code: 200, data: { token, user } })).toEqual({ token, user: known })
})
