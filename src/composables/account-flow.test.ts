import { beforeAll, expect, test } from 'vitest'
import { storeExpiredUserId } from '@/api/expired-login'
import { definePages, mountedPages, navigateTo, reLaunch } from '@/platform/pages'
import { setStorage, storageKeys } from '@/platform/storage'
import { prepareNavigationAfterLogin } from './account-flow'

beforeAll(() => {
  const page = async () => ({ default: {} })
  definePages(
    [
      { path: 'home', title: '', tabIndex: 0 },
      { path: 'works', title: '', tabIndex: 1 },
      { path: 'novel', title: '' },
      { path: 'login', title: '' },
    ],
    { home: page, works: page, novel: page, login: page },
  )
})

test.each([
  [
    'a guest keeps the search history, but not the open pages',
    undefined,
    ['home'],
    ['search_history_novels'],
  ],
  [
    'the same user as before finds all open pages and stored data again',
    { id: 7 },
    ['works', 'novel'],
    ['search_history_novels', 'debug_prompt'],
  ],
  ['another user than before finds no open pages or stored data', { id: 8 }, ['home'], []],
  ['open pages and stored data are gone if the previous user is unknown', '{broken', ['home'], []],
])('after a login, %s', async (_, before, alive, noted) => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login')
  if (before) storeExpiredUserId(before)
  const notes = ['search_history_novels', 'debug_prompt']
  notes.forEach((key) => setStorage(key, '夜雨'))
  await prepareNavigationAfterLogin({ id: 7 }, 'home')()
  expect(mountedPages.map(({ entry }) => entry.path)).toEqual(alive)
  expect(notes.filter((key) => storageKeys().includes(key))).toEqual(noted)
})

test('after a login, a guest returns to the page that had asked for it, even if a second login page was opened', async () => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login', { returns: 1 })
  await navigateTo('login')
  await prepareNavigationAfterLogin({ id: 7 }, 'home')()
  expect(mountedPages.map(({ entry }) => entry.path)).toEqual(['works', 'novel'])
})
