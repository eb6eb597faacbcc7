import { beforeEach, expect, it } from 'vitest'
import { setStorage } from '@/platform/storage'
import { readUser, updateStoredUser } from './session'

beforeEach(() => localStorage.clear())

it.each([
  ['an object', { id: 3, username: '青山' }],
  ['the JSON text of an object', JSON.stringify({ id: 3, username: '青山' })],
  ['an object with other field names', { user_id: '3', username: '', nickname: '青山' }],
])('the signed-in user can be read if the device has stored %s', (_, stored) => {
  setStorage('user', stored)
  expect(readUser()).toMatchObject({ id: 3, username: '青山' })
})

it.each(['', '{"id":', null, 7, [], {}])(
  'nobody is signed in if the stored user is empty or cannot be read: %j',
  (stored) => {
    setStorage('user', stored)
    expect(readUser()).toBeNull()
  },
)

it('a new profile picture replaces the stored one, even if the service uses another field name', () => {
  setStorage('user', JSON.stringify({ id: 3, avatar: 'old.png', bio: '写字' }))
  updateStoredUser({ avatar_url: 'new.png' })
  expect(readUser()).toMatchObject({ id: 3, avatar: 'new.png', bio: '写字' })
})
