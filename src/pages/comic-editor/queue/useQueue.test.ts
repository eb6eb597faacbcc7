import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import type { ComicQueueItem } from '@/api/records/comics'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'
import { useShots } from '../shots/useShots'
import { useQueue } from './useQueue'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))
const service = vi.mocked(callComicAction)
const count = (action: string) => service.mock.calls.filter(([name]) => name === action).length

/** What the service would answer. */
let listed: ComicQueueItem[]
let drawings: Record<string, unknown>
let pictures: Record<number, string>
let isGone: boolean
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
  drawings = {}
  pictures = {}
  isGone = false
  service.mockImplementation(async (action) => {
    if (isGone) throw new Error('HTTP 502')
    if (action === 'list_generation_queue') return { list: listed }
    if (action === 'check_generate_status_batch') return { results: drawings }
    return { shots: [1, 2, 3].map((id) => ({ id, shot_image_url: pictures[id] ?? '' })) }
  })
})
afterEach(() => void vi.useRealTimers())
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

async function open() {
  const shots = useShots()
  shots.showShots([1, 2, 3].map((id) => ({ id, shot_no: id, slot_index: id })))
  const isListed = ref(false)
  const opening = ref(false)
  const showMessage = vi.fn()
  const pages = { isLoaded: isListed, opening, currentPage: ref({ id: 5 }), reload: async () => {} }
  const queue = effectScope().run(() =>
    useQueue({ projectId: ref(1), pages: pages as unknown as Pages, shots, showMessage }),
  )!
  isListed.value = true
  await nextTick()
  await later(0)
  const pictureOf = (id: number) => shots.list.value.find((shot) => shot.id === id)!.shot_image_url
  return { ...queue, say: showMessage, opening, shots, pictureOf }
}

it('five pictures arrive one by one, and the one that was refused keeps none of them', async () => {
  listed = [row(1), row(2), row(3, 'waiting')]
  const { list, isShotBusy, hasPendingGeneration, say, pictureOf } = await open()
  drawings = { 1: success(1), 2: { status: 'failed', error: '画面违规' }, 3: { status: 'waiting' } }
  await later(3)
  expect(pictureOf(1)).toBe('new-1.png')
  expect(say.mock.calls).toEqual([['生成失败：画面违规']])
  expect([1, 2, 3].map(isShotBusy)).toEqual([false, false, true])
  // Nothing has changed for it: it can still be asked for its reason, or taken out.
  expect(list.value.map(({ status }) => status)).toEqual(['waiting', 'failed'])

  drawings = { 3: success(3) }
  await later(3)
  expect(pictureOf(3)).toBe('new-3.png')
  expect(say).toHaveBeenLastCalledWith('生成完成')
  expect(hasPendingGeneration.value).toBe(false)
})

it('a service that is gone for a minute takes no picture away', async () => {
  isGone = true
  const { list, pictureOf, say } = await open()
  await later(20)
  isGone = false
  listed = [row(1)]
  await later(10)
  isGone = true
  await later(60)
  expect(list.value).toHaveLength(1)
  isGone = false
  listed = []
  drawings = { 1: success(1) }
  await later(10)
  expect(pictureOf(1)).toBe('new-1.png')
  expect(say.mock.calls).toEqual([['生成完成']])
})

it('no two requests of a kind are out at once', async () => {
  listed = [row(1)]
  await open()
  service.mockClear()
  service.mockReturnValue(new Promise(() => {}))
  await later(60)
  expect([count('list_generation_queue'), count('check_generate_status_batch')]).toEqual([1, 1])
})

it('a shot is free again only when its picture shows, whatever the list says meanwhile', async () => {
  listed = [row(1)]
  const { isShotBusy, reload, pictureOf } = await open()
  listed = [row(1, 'success')]
  await reload()
  expect(isShotBusy(1)).toBe(true)
  drawings = { 1: success(1) }
  await later(3)
  expect([isShotBusy(1), pictureOf(1)]).toEqual([false, 'new-1.png'])

  // A list that was on its way since before.
  listed = [row(1)]
  await reload()
  expect(isShotBusy(1)).toBe(false)
})

it('what was taken out elsewhere ends, and one that was only promised is waited for', async () => {
  listed = [row(1)]
  const { add, reload, isShotBusy, say } = await open()
  add({ render_id: 9, shot_id: 2, task_type: 3, status: 'pending' })
  listed = []
  drawings = { 9: { status: 'pending' } }
  await reload()
  await later(3)
  expect([1, 2].map(isShotBusy)).toEqual([false, true])
  expect(say).not.toHaveBeenCalled()
})

it('a picture is brought by its shot when nothing else tells of it, after whatever is being opened', async () => {
  listed = [{ queue_id: 4, shot_id: 2, status: 'waiting' }]
  const { opening, pictureOf, list, shots } = await open()
  listed = []
  pictures = { 2: 'new-2.png' }
  opening.value = true
  await later(10)
  expect(count('list_shots')).toBe(0)
  shots.showShots([{ id: 2, shot_no: 2 }])
  opening.value = false
  await later(0)
  expect(pictureOf(2)).toBe('new-2.png')
  expect(list.value).toEqual([])
})

it('one that was taken out takes no other with it that has no render yet either', async () => {
  const waiting = (id: number) => ({ queue_id: id, shot_id: id, status: 'waiting' })
  listed = [waiting(1), waiting(2)]
  const { remove, list, isShotBusy, pictureOf } = await open()
  listed = [waiting(2)]
  await remove(waiting(1))
  expect(list.value).toEqual([waiting(2)])
  expect([1, 2].map(isShotBusy)).toEqual([false, true])
  listed = [row(2)]
  drawings = { 2: success(2) }
  await later(13)
  expect(pictureOf(2)).toBe('new-2.png')
})

it('a picture that was ordered just before the editor opened again is found', async () => {
  const { pictureOf, isShotBusy } = await open()
  listed = [row(1)]
  pictures = { 2: 'new-2.png' }
  await later(10)
  expect(isShotBusy(1)).toBe(true)
  expect(pictureOf(2)).toBe('new-2.png')
})

it.each([{}, { 1: { status: 'pending' }, 2: { status: 'pending' } }])(
  'what the list calls over is over, also when asked for it the service says %j',
  async (told) => {
    drawings = told
    listed = [row(1), row(2)]
    const { isShotBusy, say, pictureOf } = await open()
    listed = [{ ...row(1, 'failed'), error_msg: '画面违规' }, row(2, 'success')]
    pictures = { 2: 'new-2.png' }
    await later(13)
    expect([1, 2].map(isShotBusy)).toEqual([false, false])
    expect(pictureOf(2)).toBe('new-2.png')
    expect(say.mock.calls).toEqual([['生成失败：画面违规']])
  },
)

it('a picture that was drawn anew at its old address is fetched again', async () => {
  listed = [row(1)]
  const { shots } = await open()
  drawings = { 1: { status: 'success', shot_id: null } }
  await later(3)
  expect(shots.imageVersions[1]).toBeGreaterThan(0)
})

it('a double tap takes out one drawing, once', async () => {
  listed = [row(1, 'waiting')]
  const { list, remove } = await open()
  await Promise.all([remove(list.value[0]!), remove(list.value[0]!)])
  expect(count('remove_generation_queue')).toBe(1)
})
