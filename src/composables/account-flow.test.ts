import { beforeAll, expect, test } from 'vitest'
import { noteEndedLogin } from '@/api/ended-login'
import { definePages, livePages, navigateTo, reLaunch } from '@/platform/pages'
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
  ['no login has ended', undefined, ['home']],
  ['the same user comes back', { id: 7 }, ['works', 'novel']],
  ['somebody else comes', { id: 8 }, ['home']],
  ['nobody knows who was there', '{broken', ['home']],
])('%s: these pages stay alive', async (_, before, alive) => {
  await reLaunch('works')
  await navigateTo('novel')
  await navigateTo('login')
  if (before) noteEndedLogin(before)
  await wayAfterLogin({ id: 7 }, 'home')()
  expect(livePages.map(({ entry }) => entry.path)).toEqual(alive)
})
