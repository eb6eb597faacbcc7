import { expect, it } from 'vitest'
import { getStorage, setStorage, takeStorageOnce } from './storage'

it('`takeStorageOnce` returns a stored value only once, even if it is false', () => {
  setStorage('left', false)
  expect(takeStorageOnce('left')).toBe(false)
  expect(takeStorageOnce('left')).toBe('')
  expect(getStorage('left')).toBe('')
})
