import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import type { ComicQueueItem } from '@/api/records/comics'
import { showAlert } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'
import { useShots } from '../shots/useShots'
import { useQueue } from './useQueue'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn(), defaultFailureText: '请求失败' }))
vi.mock('@/shell/dialogs', () => ({ showAlert: vi.fn() }))
const service = vi.mocked(callComicAction)
const count = (action: string) => service.mock.calls.filter(([name]) => name === action).length

/** The replies of the mocked service. */
let listed: ComicQueueItem[]
let renderResults: Record<string, unknown>
let shotImages: Record<number, string>
let isServiceDown: boolean
let isQueueFull: boolean
const row = (render_id: number, status = 'generating') => ({
  queue_id: render_id + 70,
  render_id,
  shot_id: render_id,
  status,
})
const success = (shot_id: number) => ({ status: 'success', shot_id, image_url: `new-${shot_id}.png` })

beforeEach(() => {
  vi.useFakeTimers()
  service.mockClear()
  listed = []
  renderResults = {}
  shotImages = {}
  isServiceDown = false
  isQueueFull = false
  service.mockImplementation(async (action) => {
    if (isServiceDown) throw new Error('HTTP 502')
    if (isQueueFull) throw { message: '队列繁忙', data: { queue_full: 1 } }
    if (action === 'list_generation_queue') return { list: listed }
    if (action === 'check_generate_status_batch') return { results: renderResults }
    return { shots: [1, 2, 3].map((id) => ({ id, shot_image_url: shotImages[id] ?? '' })) }
  })
})
afterEach(() => void vi.useRealTimers())
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

async function open() {
  const shots = useShots()
  shots.setLoadedShots([1, 2, 3].map((id) => ({ id, shot_no: id, slot_index: id })))
  const isListed = ref(false)
  const isPageLoading = ref(false)
  const showEditorMessage = vi.fn()
  const pages = { isLoaded: isListed, isPageLoading, currentPage: ref({ id: 5 }), reload: async () => {} }
  const queue = effectScope().run(() =>
    useQueue({ projectId: ref(1), pages: pages as unknown as Pages, shots, showEditorMessage }),
  )!
  isListed.value = true
  await nextTick()
  await later(0)
  const pictureOf = (id: number) => shots.currentShots.value.find((shot) => shot.id === id)!.shot_image_url
  return { ...queue, say: showEditorMessage, isPageLoading, shots, pictureOf }
}

it('pictures appear as soon as they are finished, even if another one has failed', async () => {
  listed = [row(1), row(2), row(3, 'waiting')]
  const { list, isShotBusy, hasPendingGeneration, say, pictureOf } = await open()
  renderResults = { 1: success(1), 2: { status: 'failed', error: '画面违规' }, 3: { status: 'waiting' } }
  await later(3)
  expect(pictureOf(1)).toBe('new-1.png')
  expect(say.mock.calls).toEqual([['生成失败：画面违规']])
  expect([1, 2, 3].map(isShotBusy)).toEqual([false, false, true])
  // The waiting row must keep its status: only rows with the status `waiting` have the buttons that explain the wait
  // and remove the picture from the queue.
  expect(list.value.map(({ status }) => status)).toEqual(['waiting', 'failed'])

  renderResults = { 3: success(3) }
  await later(3)
  expect(pictureOf(3)).toBe('new-3.png')
  expect(say).toHaveBeenLastCalledWith('生成完成')
  expect(hasPendingGeneration.value).toBe(false)
})

it('a picture still appears if the service was unavailable for a minute', async () => {
  isServiceDown = true
  const { list, pictureOf, say } = await open()
  await later(20)
  isServiceDown = false
  listed = [row(1)]
  await later(10)
  isServiceDown = true
  await later(60)
  expect(list.value).toHaveLength(1)
  isServiceDown = false
  listed = []
  renderResults = { 1: success(1) }
  await later(10)
  expect(pictureOf(1)).toBe('new-1.png')
  expect(say.mock.calls).toEqual([['生成完成']])
})

it('the queue of pictures is not requested again before the previous reply has arrived', async () => {
  listed = [row(1)]
  await open()
  service.mockClear()
  service.mockReturnValue(new Promise(() => {}))
  await later(60)
  expect([count('list_generation_queue'), count('check_generate_status_batch')]).toEqual([1, 1])
})

it('a shot is busy until its new picture has arrived, even if the queue already lists the picture as finished', async () => {
  listed = [row(1)]
  const { isShotBusy, reload, pictureOf } = await open()
  listed = [row(1, 'success')]
  await reload()
  expect(isShotBusy(1)).toBe(true)
  renderResults = { 1: success(1) }
  await later(3)
  expect([isShotBusy(1), pictureOf(1)]).toEqual([false, 'new-1.png'])

  // A late queue list, which was requested before the picture was finished.
  listed = [row(1)]
  await reload()
  expect(isShotBusy(1)).toBe(false)
})

it('a shot stops waiting for a new picture that was removed from the queue on another device, but keeps waiting for one that was only just requested', async () => {
  listed = [row(1)]
  const { add, reload, isShotBusy, say } = await open()
  add({ render_id: 9, shot_id: 2, task_type: 3, status: 'queued' })
  listed = []
  renderResults = { 9: { status: 'pending' } }
  await reload()
  await later(3)
  expect([1, 2].map(isShotBusy)).toEqual([false, true])
  expect(say).not.toHaveBeenCalled()
})

it('a picture that is redrawn outside of the queue appears, even if the service does not mention it until it is finished', async () => {
  const { add, reload, isShotBusy, pictureOf, say } = await open()
  add({ render_id: 9, shot_id: 2, task_type: 3, status: 'pending' })
  await reload()
  await later(30)
  expect(isShotBusy(2)).toBe(true)
  renderResults = { 9: success(2) }
  await later(3)
  expect([isShotBusy(2), pictureOf(2)]).toEqual([false, 'new-2.png'])
  expect(say.mock.calls).toEqual([['生成完成']])
})

it('a picture that is finished while its comic page is loading appears once the page has loaded, even if the service never sent the id of the picture', async () => {
  listed = [{ queue_id: 4, shot_id: 2, status: 'waiting' }]
  const { isPageLoading, pictureOf, list, shots } = await open()
  listed = []
  shotImages = { 2: 'new-2.png' }
  isPageLoading.value = true
  await later(10)
  expect(count('list_shots')).toBe(0)
  shots.setLoadedShots([{ id: 2, shot_no: 2 }])
  isPageLoading.value = false
  await later(0)
  expect(pictureOf(2)).toBe('new-2.png')
  expect(list.value).toEqual([])
})

it('removing one picture from the queue does not remove another one, even if the service has not sent the ids of the pictures yet', async () => {
  const waiting = (id: number) => ({ queue_id: id, shot_id: id, status: 'waiting' })
  listed = [waiting(1), waiting(2)]
  const { remove, list, isShotBusy, pictureOf } = await open()
  listed = [waiting(2)]
  await remove(waiting(1))
  expect(list.value).toEqual([waiting(2)])
  expect([1, 2].map(isShotBusy)).toEqual([false, true])
  listed = [row(2)]
  renderResults = { 2: success(2) }
  await later(13)
  expect(pictureOf(2)).toBe('new-2.png')
})

it('a picture that was requested right before the user reopened the editor still appears', async () => {
  const { pictureOf, isShotBusy } = await open()
  listed = [row(1)]
  shotImages = { 2: 'new-2.png' }
  await later(10)
  expect(isShotBusy(1)).toBe(true)
  expect(pictureOf(2)).toBe('new-2.png')
})

it.each([
  ['does not mention it', {}],
  ['says that it is still waiting', { 1: { status: 'pending' }, 2: { status: 'pending' } }],
])(
  'a picture counts as finished if the queue says so, even if the separate check of its progress %s',
  async (_, told) => {
    renderResults = told
    listed = [row(1), row(2)]
    const { isShotBusy, say, pictureOf } = await open()
    listed = [{ ...row(1, 'failed'), error_msg: '画面违规' }, row(2, 'success')]
    shotImages = { 2: 'new-2.png' }
    await later(13)
    expect([1, 2].map(isShotBusy)).toEqual([false, false])
    expect(pictureOf(2)).toBe('new-2.png')
    expect(say.mock.calls).toEqual([['生成失败：画面违规']])
  },
)

it('a new picture is loaded even if it has the URL of the old one', async () => {
  listed = [row(1)]
  const { shots } = await open()
  renderResults = { 1: { status: 'success', shot_id: null } }
  await later(3)
  expect(shots.shotImageVersions[1]).toBeGreaterThan(0)
})

it('a full queue is reported once, and again only after the queue was available in between', async () => {
  listed = [row(1)]
  isQueueFull = true
  await open()
  await later(30)
  expect(showAlert).toHaveBeenCalledTimes(1)
  isQueueFull = false
  await later(10)
  isQueueFull = true
  await later(30)
  expect(showAlert).toHaveBeenCalledTimes(2)
})

it('a double tap removes a picture from the queue with a single request', async () => {
  listed = [row(1, 'waiting')]
  const { list, remove } = await open()
  await Promise.all([remove(list.value[0]!), remove(list.value[0]!)])
  expect(count('remove_generation_queue')).toBe(1)
})
