import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { NovelChapter } from '@/api/records/novel'
import type { ApiReply } from '@/api/records/reply'
import { useVolumes } from './useVolumes'

vi.mock('@/api', () => ({ api: { getVolumes: vi.fn(), getVolumeChapters: vi.fn() } }))

test('a slow list of a volume keeps nobody waiting, and moves no chapter back', async () => {
  const chapter: NovelChapter = { id: 7, chapter_num: 1, volume_id: 3 }
  const chapters = shallowRef([chapter])
  const late: ((reply: ApiReply<NovelChapter[]>) => void)[] = []
  vi.mocked(api.getVolumes).mockResolvedValue({ code: 200, data: [{ id: 3, volume_name: '第一卷' }] })
  vi.mocked(api.getVolumeChapters).mockImplementation(() => new Promise((resolve) => late.push(resolve)))

  const { volumes, volumeChapters, loadVolumes, moveChapter } = useVolumes(ref('1'), chapters)
  await loadVolumes()
  expect(volumeChapters.value.get(3)).toEqual([chapter])

  moveChapter(chapter, volumes.value[0], false)
  late[0]({ code: 200, data: [{ ...chapter }] })
  await flushPromises()
  expect(volumeChapters.value.get(3)).toEqual([])
  expect(chapter.volume_id).toBeNull()
})
