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
  ['no login has ended', undefined, ['home'], ['search_history_novels']],
  ['the same user comes back', { id: 7 }, ['works', 'novel'], ['search_history_novels', 'debug_prompt']],
  ['somebody else comes', { id: 8 }, ['home'], []],
  ['nobody knows who was there', '{broken', ['home'], []],
])('%s: these pages stay alive, and so does what the device has noted', async (_, before, alive, noted) => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login')
  if (before) noteEndedLogin(before)
  const notes = ['search_history_novels', 'debug_prompt']
  notes.forEach((key) => setStorage(key, '夜雨'))
  await wayAfterLogin({ id: 7 }, 'home')()
  expect(livePages.map(({ entry }) => entry.path)).toEqual(alive)
  expect(notes.filter((key) => storageKeys().includes(key))).toEqual(noted)
})

test('a guest who is to return does so, also by way of another page', async () => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login', { returns: 1 })
  await navigateTo('login')
  await wayAfterLogin({ id: 7 }, 'home')()
  expect(livePages.map(({ entry }) => entry.path)).toEqual(['works', 'novel'])
})
