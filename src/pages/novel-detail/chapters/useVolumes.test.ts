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

/** Waits until the chapters of each volume were requested and have arrived. */
async function waitForContents() {
  await new Promise<void>((resolve) => afterNextPaint(resolve))
  await flushPromises()
}

/** Creates the lists of chapters and volumes as the novel page does. */
const createLists = () =>
  effectScope().run(() => {
    const chapters = useChapters('1')
    const volumes = useVolumes('1', chapters)
    return { chapters, volumes, ...useNovelLoad(async () => {}, chapters.reload, volumes.loadVolumes) }
  })!

/**
 * Loads the chapters and the volume. `places` returns the numbers of the chapters inside and outside the volume, the
 * newest first.
 */
async function openNovel() {
  const { chapters, volumes } = createLists()
  const numbers = (list: NovelChapter[]) => list.map(({ chapter_num }) => chapter_num)
  const places = () => ({
    inside: numbers(volumes.chaptersIn(volume)),
    loose: numbers(volumes.looseChapters.value),
  })
  await chapters.reload()
  await volumes.loadVolumes()
  await waitForContents()
  return { chapters, volumes, places }
}

test.each<[string, any, number[]]>([
  ['removes a chapter that the service no longer lists', ok([{ id: '1' }]), [1]],
  [
    'shows its chapters even if the service sends them as an object',
    ok({ 0: { id: '1' }, 4: { id: 3 } }),
    [3, 1],
  ],
  ['is empty if the service lists no chapters', ok([]), []],
  ['keeps its chapters if the service refuses to list them', { code: 500, data: [] }, [2, 1]],
  ['keeps its chapters if the service sends an HTML page', ok('<html>'), [2, 1]],
])('a volume that is reloaded %s', async (_name, reply, inside) => {
  vi.mocked(api.getVolumeChapters).mockResolvedValue(reply)
  const { places } = await openNovel()
  expect(places()).toEqual({ inside, loose: [3, 2, 1].filter((number) => !inside.includes(number)) })
})

test('a reply that was requested before a chapter was moved does not move it back', async () => {
  const { chapters, places } = await openNovel()
  const late: (() => void)[] = []
  const answersLate = (data: any) => () => new Promise<any>((resolve) => late.push(() => resolve(ok(data))))
  vi.mocked(api.getVolumeChapters).mockImplementation(answersLate([first, second]))
  vi.mocked(api.getChapters).mockImplementation(answersLate([first, second, third]))
  void chapters.loadVolumeChapters(3)
  void chapters.reload()

  chapters.applyMove(first!, null)
  chapters.applyMove(third!, 3)
  for (const answer of late) {
    answer()
    await flushPromises()
    expect(places()).toEqual({ inside: [3, 2], loose: [1] })
  }

  vi.mocked(api.getVolumeChapters).mockResolvedValue(ok([first]))
  await chapters.loadVolumeChapters(3)
  expect(places()).toEqual({ inside: [1], loose: [3, 2] })
})

test('the chapters of a deleted volume stay on the page', async () => {
  const { volumes, places } = await openNovel()
  vi.mocked(api.getVolumes).mockResolvedValue(ok([]))
  await volumes.loadVolumes()
  expect(places()).toEqual({ inside: [], loose: [3, 2, 1] })
})

test('chapters that load later than the volumes appear in their volume', async () => {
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
  await waitForContents()
  expect(volumes.chaptersIn(volume).map(({ id }) => id)).toEqual([2, 1])
})

test('adding a chapter to a volume and renaming the volume succeed although both replies are lost', async () => {
  const { volumes, places } = await openNovel()
  const lost = createApiError({ message: 'HTTP 504', isReplyLost: true })
  vi.mocked(api.addChapterToVolume).mockRejectedValue(lost)
  vi.mocked(api.updateVolume).mockRejectedValue(lost)

  vi.mocked(api.getVolumeChapters).mockResolvedValue(ok([first, second, third]))
  volumes.openVolumeChoice(third!)
  await volumes.addToVolume(volume)
  expect(volumes.shownDialog.value).toBeUndefined()
  expect(places().inside).toEqual([3, 2, 1])

  vi.mocked(api.getVolumes).mockResolvedValue(ok([{ ...volume, volume_name: '渡口' }]))
  volumes.openNameDialog({ ...volume })
  expect(await volumes.saveName('渡口')).toBe(true)
})
