import { beforeEach, expect, it } from 'vitest'
import { setStorage } from '@/platform/storage'
import { readUser, updateUser } from './session'

beforeEach(() => localStorage.clear())

it.each([
  ['an object', { id: 3, username: '青山' }],
  ['its JSON text', JSON.stringify({ id: 3, username: '青山' })],
  ['other names', { user_id: '3', username: '', nickname: '青山' }],
])('reads the user from %s', (_, stored) => {
  setStorage('user', stored)
  expect(readUser()).toMatchObject({ id: 3, username: '青山' })
})

it.each(['', '{"id":', null, 7, [], {}])('finds nobody in %j', (stored) => {
  setStorage('user', stored)
  expect(readUser()).toBeNull()
})

it('takes newer values over, under whatever name they arrive', () => {
  setStorage('user', JSON.stringify({ id: 3, avatar: 'old.png', bio: '写字' }))
  updateUser({ avatar_url: 'new.png' })
  expect(readUser()).toMatchObject({ id: 3, avatar: 'new.png', bio: '写字' })
})
