import { beforeAll, expect, test } from 'vitest'
import { noteEndedLogin } from '@/api/ended-login'
import { definePages, livePages, navigateTo, reLaunch } from '@/platform/pages'
import { setStorage, storageKeys } from '@/platform/storage'
import { wayAfterLogin } from './account-flow'

beforeAll(() => {
  const page = async () => ({ default: {} })
  definePages(
    [
      { path: 'home', title: '', tab: 0 },
      { path: 'works', title: '', tab: 1 },
      { path: 'novel', title: '' },
      { path: 'login', title: '' },
    ],
    { home: page, works: page, novel: page, login: page },
  )
})

test.each([
  ['no login has ended', undefined, ['home'], true],
  ['the same user comes back', { id: 7 }, ['works', 'novel'], true],
  ['somebody else comes', { id: 8 }, ['home'], false],
  ['nobody knows who was there', '{broken', ['home'], false],
])('%s: these pages stay alive, and so does what was searched', async (_, before, alive, searched) => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login')
  if (before) noteEndedLogin(before)
  setStorage('search_history_novels', ['夜雨'])
  await wayAfterLogin({ id: 7 }, 'home')()
  expect(livePages.map(({ entry }) => entry.path)).toEqual(alive)
  expect(storageKeys().includes('search_history_novels')).toBe(searched)
})

test('a guest who is to return does so, also by way of another page', async () => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login', { returns: 1 })
  await navigateTo('login')
  await wayAfterLogin({ id: 7 }, 'home')()
  expect(livePages.map(({ entry }) => entry.path)).toEqual(['works', 'novel'])
})
