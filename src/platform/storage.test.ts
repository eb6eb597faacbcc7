import { expect, it } from 'vitest'
import { getStorage, setStorage, takeStorageOnce } from './storage'

it('takes a stored value once, false included', () => {
  setStorage('left', false)
  expect(takeStorageOnce('left')).toBe(false)
  expect(takeStorageOnce('left')).toBe('')
  expect(getStorage('left')).toBe('')
})
