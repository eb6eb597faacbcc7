import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { findLastChapter } from './last-chapter'

it.each([
  ['where its story says', 45, 45, [3]],
  ['on a page that has come since', 40, 45, [2, 3]],
  ['before chapters that were deleted', 61, 40, [4, 3, 2]],
  ['in a story without any', 0, 0, [1]],
])('the last chapter is found %s', async (_case, count, stored, asked) => {
  const pages: number[] = []
  vi.spyOn(api, 'getStoryChapters').mockImplementation((({ page }: { page: number }) => {
    pages.push(page)
    const chapters = Array.from({ length: stored }, (_, index) => ({ id: index + 1 }))
    const list = chapters.slice((page - 1) * 20, page * 20)
    return Promise.resolve({ code: 200, data: { list, has_more: page * 20 < stored } })
  }) as typeof api.getStoryChapters)

  expect(await findLastChapter(1, count)).toEqual(stored ? { id: stored } : null)
  expect(pages).toEqual(asked)
})
