import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { callComicAction } from '../calls/comic-action'
import { useShots } from '../shots/useShots'
import { normalizeLayer } from '../texts/text-layer'
import { useLayers } from '../texts/useLayers'
import { usePages } from './usePages'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))

type SendReply = (reply: unknown) => void
let listReplies: SendReply[]
const pagesReply = (...ids: number[]) => ({ pages: ids.map((id) => ({ id, page_no: id })) })

beforeEach(() => {
  vi.useFakeTimers()
  listReplies = []
  vi.mocked(callComicAction).mockImplementation((action) =>
    action === 'list_pages' ? new Promise((resolve) => listReplies.push(resolve)) : Promise.resolve({}),
  )
})
afterEach(() => void vi.useRealTimers())

function open() {
  const editor = {
    shots: useShots(),
    layers: useLayers(),
    showEditorMessage: vi.fn(),
    saveAll: async () => {},
  }
  const pages = effectScope().run(() => usePages({ ...editor, projectId: ref(1) }))!
  const { layers, shots } = editor
  return { ...pages, layers, shots, ids: () => pages.list.value.map(({ id }) => id) }
}

it('while the list of comic pages is loading, it is only requested again after 15 seconds', async () => {
  const { refreshPages, ids } = open()
  const first = refreshPages()
  vi.advanceTimersByTime(5000)
  void refreshPages()
  expect(listReplies).toHaveLength(1)
  vi.advanceTimersByTime(11_000)
  void refreshPages()
  expect(listReplies).toHaveLength(2)

  listReplies[1]!(pagesReply(1, 2))
  await first
  listReplies[0]!(pagesReply(1))
  await vi.advanceTimersByTimeAsync(0)
  expect(ids()).toEqual([1, 2])

  void refreshPages()
  expect(listReplies).toHaveLength(3)
})

it('after a change, the reply to an older request for the list of comic pages is ignored', async () => {
  const { refreshPages, reload, ids } = open()
  const earlier = refreshPages()
  const changed = reload()
  listReplies[0]!(pagesReply(1))
  await vi.advanceTimersByTimeAsync(0)
  expect(ids()).toEqual([])
  listReplies[1]!(pagesReply(1, 2))
  await Promise.all([earlier, changed])
  expect(ids()).toEqual([1, 2])
})

it.each([
  ['the page before it opens', 3, [1, 2], 2],
  ['the next page opens if the deleted one was the first', 1, [2, 3], 2],
  ['no page is open if all others were deleted too', 2, [], undefined],
])('if the open comic page was deleted on another device, %s', async (_, open_, left, next) => {
  const { refreshPages, selectPage, list, currentPage } = open()
  const listed = refreshPages()
  listReplies[0]!(pagesReply(1, 2, 3))
  await listed
  await selectPage(list.value.find(({ id }) => id === open_)!)
  const again = refreshPages()
  listReplies[1]!(pagesReply(...left))
  await again
  expect(currentPage.value?.id).toBe(next)
})

it('saved changes to a comic page are not overwritten by the replies to older requests', async () => {
  const { refreshPages, selectPage, setPageFields, list, currentPage, layers } = open()
  const listed = refreshPages()
  listReplies[0]!(pagesReply(1, 2))
  await listed
  const text = (content: string) => normalizeLayer({ id: 5, layer_type: 'text', content })

  let sendReply!: SendReply
  vi.mocked(callComicAction).mockReturnValueOnce(new Promise((resolve) => (sendReply = resolve)))
  const selected = selectPage(list.value[0]!)
  const again = refreshPages()
  setPageFields(1, { frame_png: 'new.png' })
  layers.markSaved(text('雨停了'), text('雨停了'))
  sendReply({ page: { id: 1, frame_png: 'old.png' }, layers: [text('下雨了'), { ...text('晚安'), id: 6 }] })
  await selected
  expect(layers.currentLayers.value.map(({ content }) => content)).toEqual(['雨停了', '晚安'])
  expect(currentPage.value?.frame_png).toBe('new.png')
  listReplies[1]!({ pages: [{ id: 1, page_no: 1, frame_png: 'old.png' }] })
  await again
  expect(list.value).toEqual([{ id: 1, page_no: 1, frame_png: 'new.png' }])
})

it('what has changed while the open comic page is loaded again after a return to the app is not undone by the reply', async () => {
  const { refreshPages, selectPage, refreshAfterReturn, list, currentPage, layers, shots } = open()
  const listed = refreshPages()
  listReplies[0]!(pagesReply(1, 2))
  await listed
  const bubble = normalizeLayer({ id: 5, layer_type: 'bubble', content: '下雨了' })
  const loaded = {
    page: { id: 1, image_url: '' },
    shots: [{ id: 7, shot_image_url: 'old.png' }],
    layers: [bubble],
  }
  vi.mocked(callComicAction).mockResolvedValueOnce(loaded)
  await selectPage(list.value[0]!)

  let sendReply!: SendReply
  const lateReply = new Promise((resolve) => (sendReply = resolve))
  vi.mocked(callComicAction).mockImplementation((action) =>
    action === 'select_page' ? lateReply : Promise.resolve({ pages: [{ id: 1, image_url: 'merged.png' }] }),
  )
  const refreshed = refreshAfterReturn()
  await vi.advanceTimersByTimeAsync(0)
  shots.updateShotImage({ id: 7, shot_image_url: 'new.png' })
  layers.updateAllStyles((layer) => ({ ...layer, shape_json: { type: 'oval', arrow: 'top' } }))
  sendReply(loaded)
  await refreshed
  expect(currentPage.value).toMatchObject({ image_url: 'merged.png' })
  expect(shots.currentShots.value).toMatchObject([{ shot_image_url: 'new.png' }])
  expect(layers.currentLayers.value).toMatchObject([{ shape_json: { type: 'oval' } }])
})

it('a list of comic pages that is loading when the user returns to the app is not requested again', async () => {
  const { refreshPages, reload, refreshAfterReturn, ids } = open()
  const listed = refreshPages()
  listReplies[0]!(pagesReply(1))
  await listed
  const changed = reload()
  void refreshAfterReturn()
  expect(listReplies).toHaveLength(2)
  listReplies[1]!(pagesReply(1, 2))
  await changed
  expect(ids()).toEqual([1, 2])
})

it('a text that is added and edited while its page is loading is not lost when the reply arrives', async () => {
  const { refreshPages, selectPage, list, layers } = open()
  const listed = refreshPages()
  listReplies[0]!(pagesReply(1, 2))
  await listed

  let sendReply!: SendReply
  vi.mocked(callComicAction).mockReturnValueOnce(new Promise((resolve) => (sendReply = resolve)))
  const selected = selectPage(list.value[1]!)
  layers.trackRequest()([{ id: 5, layer_type: 'text', content: '' }], 2)
  layers.changeLayer(5, 2, { content: '雨停了' })
  sendReply({ layers: [] })
  await selected
  expect(layers.currentLayers.value).toMatchObject([{ id: 5, content: '雨停了' }])
})
