import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { createApiError } from '@/api/request-client'
import { useNovel } from './useNovel'

it('the new title of a novel is not overwritten by the next save, even if the reply to renaming it was lost', async () => {
  const stored = { id: 1, title: '雾都修表匠', idea: '', outline: '旧情节' }
  const detail = vi
    .spyOn(api, 'getNovelDetail')
    .mockImplementation(async () => ({ data: { ...stored }, code: 200 }))
  const lost = createApiError({ message: 'HTTP 504', code: 504, isReplyLost: true })
  vi.spyOn(api, 'updateNovel')
    .mockImplementationOnce(async (changes) => {
      Object.assign(stored, changes)
      throw lost
    })
    .mockImplementation(async (changes) => {
      Object.assign(stored, changes)
      return { code: 200 }
    })
  const { reloadNovel, renameNovel, saveNovelInfo } = effectScope().run(() => useNovel('1'))!
  await reloadNovel()

  detail.mockRejectedValueOnce(lost)
  expect(await renameNovel('雾城钟声')).toBe(lost)
  await saveNovelInfo(() => ({ outline: '新情节' }))
  expect(stored).toMatchObject({ title: '雾城钟声', outline: '新情节' })
})

it('an empty reply to loading a novel is shown as a failure, not as a missing novel', async () => {
  vi.spyOn(api, 'getNovelDetail').mockResolvedValue(null as never)
  const { reloadNovel } = effectScope().run(() => useNovel('1'))!
  expect(await reloadNovel()).toBe('加载失败')
})

it('a reply that was requested before the novel was renamed does not bring the old title back', async () => {
  const named = (title: string) => ({ code: 200, data: { id: 1, title } })
  const { novel, reloadNovel, renameNovel } = effectScope().run(() => useNovel('1'))!
  vi.spyOn(api, 'updateNovel').mockReset().mockResolvedValue({ code: 200 })
  vi.spyOn(api, 'getNovelDetail')
    .mockReset()
    .mockResolvedValueOnce(named('雾都修表匠'))
    .mockImplementationOnce(() => renameNovel('雾城钟声').then(() => named('雾都修表匠')))
    .mockResolvedValue({ code: 500, msg: '加载失败' })
  await reloadNovel()
  expect(await reloadNovel()).toBeUndefined()
  expect(novel.value?.title).toBe('雾城钟声')
})
