import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { api } from '@/api'
import type { NovelChapter } from '@/api/records/novel'
import { createApiError } from '@/api/request-client'
import { afterNextPaint } from '@/platform/after-paint'
import { useNovelLoad } from '../useNovelLoad'
import { useChapters } from './useChapters'
import { useVolumes } from './useVolumes'

vi.mock('@/api', () => {
  const names = ['getChapters', 'getVolumes', 'getVolumeChapters', 'addChapterToVolume', 'updateVolume']
  return { api: Object.fromEntries(names.map((name) => [name, vi.fn()])) }
})

const ok = (data: any) => ({ code: 200, data })
const [first, second, third]: NovelChapter[] = [
  { id: 1, chapter_num: 1, volume_id: 3 },
  { id: 2, chapter_num: 2, volume_id: '3' },
  { id: 3, chapter_num: 3, volume_id: 0 },
]
const volume = { id: 3, volume_name: '第一卷' }

beforeEach(() => {
  vi.mocked(api.getChapters).mockResolvedValue(ok([first, second, third]))
  vi.mocked(api.getVolumes).mockResolvedValue(ok([volume]))
  vi.mocked(api.getVolumeChapters).mockResolvedValue(ok([first, second]))
})

/** The volumes have been asked for what is in them, and have answered. */
async function contentsCome() {
  await new Promise<void>((resolve) => afterNextPaint(resolve))
  await flushPromises()
}

/** As a page holds them. */
const createLists = () =>
  effectScope().run(() => {
    const chapters = useChapters('1')
    const volumes = useVolumes('1', chapters)
    return { chapters, volumes, ...useNovelLoad(async () => {}, chapters.reload, volumes.reload) }
  })!

/** Chapter numbers, newest first. */
async function openNovel() {
  const { chapters, volumes } = createLists()
  const numbers = (list: NovelChapter[]) => list.map(({ chapter_num }) => chapter_num)
  const places = () => ({
    inside: numbers(volumes.chaptersIn(volume)),
    loose: numbers(volumes.looseChapters.value),
  })
  await chapters.reload()
  await volumes.reload()
  await contentsCome()
  return { chapters, volumes, places }
}

test.each<[string, any, number[]]>([
  ['has lost a chapter elsewhere', ok([{ id: '1' }]), [1]],
  ['comes as a list with gaps', ok({ 0: { id: '1' }, 4: { id: 3 } }), [3, 1]],
  ['is empty', ok([]), []],
  ['is refused', { code: 500, data: [] }, [2, 1]],
  ['comes as something else', ok('<html>'), [2, 1]],
])('a volume that %s', async (_name, reply, inside) => {
  vi.mocked(api.getVolumeChapters).mockResolvedValue(reply)
  const { places } = await openNovel()
  expect(places()).toEqual({ inside, loose: [3, 2, 1].filter((number) => !inside.includes(number)) })
})

test('no answer moves a chapter back that was moved after its question', async () => {
  const { chapters, places } = await openNovel()
  const late: (() => void)[] = []
  const answersLate = (data: any) => () => new Promise<any>((resolve) => late.push(() => resolve(ok(data))))
  vi.mocked(api.getVolumeChapters).mockImplementation(answersLate([first, second]))
  vi.mocked(api.getChapters).mockImplementation(answersLate([first, second, third]))
  void chapters.reloadVolume(3)
  void chapters.reload()

  chapters.move(first!, null)
  chapters.move(third!, 3)
  for (const answer of late) {
    answer()
    await flushPromises()
    expect(places()).toEqual({ inside: [3, 2], loose: [1] })
  }

  vi.mocked(api.getVolumeChapters).mockResolvedValue(ok([first]))
  await chapters.reloadVolume(3)
  expect(places()).toEqual({ inside: [1], loose: [3, 2] })
})

test('the chapters of a volume that is gone stay to be read', async () => {
  const { volumes, places } = await openNovel()
  vi.mocked(api.getVolumes).mockResolvedValue(ok([]))
  await volumes.reload()
  expect(places()).toEqual({ inside: [], loose: [3, 2, 1] })
})

test('chapters that come behind their volumes stand in them all the same', async () => {
  const unplaced = [first, second, third].map((chapter) => ({ ...chapter, volume_id: undefined }))
  let answer = () => {}
  vi.mocked(api.getChapters).mockReturnValue(new Promise((come) => (answer = () => come(ok(unplaced)))))
  const { volumes, areChaptersLoaded, loadNovelDetail } = createLists()
  void loadNovelDetail()
  await flushPromises()
  expect(api.getVolumes).toHaveBeenCalled()
  expect(areChaptersLoaded.value).toBe(false)

  answer()
  await flushPromises()
  expect(areChaptersLoaded.value).toBe(true)
  await contentsCome()
  expect(volumes.chaptersIn(volume).map(({ id }) => id)).toEqual([2, 1])
})

test('what has been done to a volume without an answer is seen', async () => {
  const { volumes, places } = await openNovel()
  const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })
  vi.mocked(api.addChapterToVolume).mockRejectedValue(lost)
  vi.mocked(api.updateVolume).mockRejectedValue(lost)

  vi.mocked(api.getVolumeChapters).mockResolvedValue(ok([first, second, third]))
  volumes.place(third!)
  await volumes.placeIn(volume)
  expect(volumes.dialog.value).toBeUndefined()
  expect(places().inside).toEqual([3, 2, 1])

  vi.mocked(api.getVolumes).mockResolvedValue(ok([{ ...volume, volume_name: '渡口' }]))
  volumes.name({ ...volume })
  expect(await volumes.saveName('渡口')).toBe(true)
})
