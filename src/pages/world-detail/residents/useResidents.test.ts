import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useResidents } from './useResidents'

const residents = Array.from({ length: 60 }, (_, id) => ({ id, name: `居民${id}`, role_title: '船工' }))
vi.mock('@/api', () => ({
  api: {
    getMainCharacters: async ({ keyword = '', page = 1, page_size = 10 }) => {
      const found = residents.filter(({ name }) => name.includes(keyword))
      return { code: 200, data: { characters: found.slice((page - 1) * page_size, page * page_size) } }
    },
  },
}))

it('if the reply to a change of a resident is lost, the app finds out whether it was saved, even for the last of 60 residents', async () => {
  const { checkRoleSaved, checkRemoved } = effectScope().run(() => useResidents(1))!
  const last = residents.at(-1)!
  const role = { idParams: { id: last.id }, name: last.name, title: '', intro: '' }
  expect([
    await checkRoleSaved(role, '船工'),
    await checkRoleSaved(role, '船长'),
    await checkRemoved(last),
  ]).toEqual([true, false, false])
  residents.pop()
  expect(await checkRemoved(last)).toBe(true)
})
