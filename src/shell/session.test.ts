import { beforeEach, expect, it } from 'vitest'
import { setStorage } from '@/platform/storage'
import { readUser, updateStoredUser } from './session'

beforeEach(() => localStorage.clear())

it.each([
  ['was stored as an object, not as JSON text', { id: 3, username: '青山' }],
  ['was stored as JSON text, not as an object', JSON.stringify({ id: 3, username: '青山' })],
  [
    'uses other field names, such as `nickname` for the user name',
    { user_id: '3', username: '', nickname: '青山' },
  ],
])('the signed-in user can be read from the device if the data %s', (_, stored) => {
  setStorage('user', stored)
  expect(readUser()).toMatchObject({ id: 3, username: '青山' })
})

it.each([
  ['an empty text', ''],
  ['an incomplete text', '{"id":'],
  ['null', null],
  ['a number', 7],
  ['an empty list', []],
  ['an empty object', {}],
])('nobody is signed in if the device has stored %s instead of the data of a user', (_, stored) => {
  setStorage('user', stored)
  expect(readUser()).toBeNull()
})

it('a new profile picture replaces the stored one, even if the service uses another field name', () => {
  setStorage('user', JSON.stringify({ id: 3, avatar: 'old.png', bio: '写字' }))
  updateStoredUser({ avatar_url: 'new.png' })
  expect(readUser()).toMatchObject({ id: 3, avatar: 'new.png', bio: '写字' })
})
