import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { useRecords } from './useRecords'

it.each([
  [23, 3],
  [20, 2],
])('if the service sends no total, a list of %i records ends after %i pages', async (count, lastPage) => {
  const all = Array.from({ length: count }, (_, id) => ({ id }))
  const records = effectScope().run(() =>
    useRecords(async ({ page, limit }) => ({
      code: 200,
      data: { list: all.slice((page - 1) * limit, page * limit), total: 0 },
    })),
  )!
  await records.showPage(1)
  while (records.page < records.lastPage) if (!(await records.showPage(records.page + 1))) break
  expect([records.page, records.lastPage, records.empty]).toEqual([lastPage, lastPage, false])
})
