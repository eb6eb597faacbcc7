import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { findLastChapter } from './last-chapter'

it.each([
  ['with one request if the known number of chapters is right', 45, 45, [3]],
  ['on a later page of the chapter list if chapters were added meanwhile', 40, 45, [2, 3]],
  ['on an earlier page of the chapter list if chapters were deleted meanwhile', 61, 40, [4, 3, 2]],
  ['nowhere if the story has no chapters', 0, 0, [1]],
])('the last chapter of a story is found %s', async (_case, count, stored, asked) => {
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
