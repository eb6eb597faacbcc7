import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { callComicAction } from '../calls/comic-action'
import { useShots } from '../shots/useShots'
import { normalizeLayer } from '../texts/text-layer'
import { useLayers } from '../texts/useLayers'
import { usePages } from './usePages'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))

type Answer = (reply: unknown) => void
let lists: Answer[]
const numbers = (...ids: number[]) => ({ pages: ids.map((id) => ({ id, page_no: id })) })

beforeEach(() => {
  vi.useFakeTimers()
  lists = []
  vi.mocked(callComicAction).mockImplementation((action) =>
    action === 'list_pages' ? new Promise((resolve) => lists.push(resolve)) : Promise.resolve({}),
  )
})
afterEach(() => void vi.useRealTimers())

function open() {
  const editor = { shots: useShots(), layers: useLayers(), showMessage: vi.fn(), saveAll: async () => {} }
  const pages = effectScope().run(() => usePages({ ...editor, projectId: ref(1) }))!
  return { ...pages, layers: editor.layers, ids: () => pages.list.value.map(({ id }) => id) }
}

it('a list under way is shared for 15 seconds, and one that was given up counts no more', async () => {
  const { loadPages, ids } = open()
  const first = loadPages()
  vi.advanceTimersByTime(5000)
  void loadPages()
  expect(lists).toHaveLength(1)
  vi.advanceTimersByTime(11_000)
  void loadPages()
  expect(lists).toHaveLength(2)

  lists[1]!(numbers(1, 2))
  await first
  lists[0]!(numbers(1))
  await vi.advanceTimersByTimeAsync(0)
  expect(ids()).toEqual([1, 2])

  void loadPages()
  expect(lists).toHaveLength(3)
})

it('whoever has changed a page hears nothing from a list that was asked for earlier', async () => {
  const { loadPages, reload, ids } = open()
  const earlier = loadPages()
  const changed = reload()
  lists[0]!(numbers(1))
  await vi.advanceTimersByTimeAsync(0)
  expect(ids()).toEqual([])
  lists[1]!(numbers(1, 2))
  await Promise.all([earlier, changed])
  expect(ids()).toEqual([1, 2])
})

it.each([
  [3, [1, 2], 2],
  [1, [2, 3], 2],
  [2, [], undefined],
])('when the open page %i is gone, one near it opens', async (open_, left, next) => {
  const { loadPages, selectPage, list, currentPage } = open()
  const listed = loadPages()
  lists[0]!(numbers(1, 2, 3))
  await listed
  await selectPage(list.value.find(({ id }) => id === open_)!)
  const again = loadPages()
  lists[1]!(numbers(...left))
  await again
  expect(currentPage.value?.id).toBe(next)
})

it('what the service has taken since outlives answers to older requests', async () => {
  const { loadPages, selectPage, setPageFields, list, currentPage, layers } = open()
  const listed = loadPages()
  lists[0]!(numbers(1, 2))
  await listed
  const text = (content: string) => normalizeLayer({ id: 5, layer_type: 'text', content })

  let answer!: Answer
  vi.mocked(callComicAction).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const selected = selectPage(list.value[0]!)
  const again = loadPages()
  setPageFields(1, { frame_png: 'new.png' })
  layers.settleLayer(text('雨停了'), text('雨停了'))
  answer({ page: { id: 1, frame_png: 'old.png' }, layers: [text('下雨了'), { ...text('晚安'), id: 6 }] })
  await selected
  expect(layers.list.value.map(({ content }) => content)).toEqual(['雨停了', '晚安'])
  expect(currentPage.value?.frame_png).toBe('new.png')
  lists[1]!({ pages: [{ id: 1, page_no: 1, frame_png: 'old.png' }] })
  await again
  expect(list.value).toEqual([{ id: 1, page_no: 1, frame_png: 'new.png' }])
})

it('a text that was added and written while its page still opens is not lost with the late answer', async () => {
  const { loadPages, selectPage, list, layers } = open()
  const listed = loadPages()
  lists[0]!(numbers(1, 2))
  await listed

  let answer!: Answer
  vi.mocked(callComicAction).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const selected = selectPage(list.value[1]!)
  layers.trackRequest()([{ id: 5, layer_type: 'text', content: '' }], 2)
  layers.changeLayer(5, 2, { content: '雨停了' })
  answer({ layers: [] })
  await selected
  expect(layers.list.value).toMatchObject([{ id: 5, content: '雨停了' }])
})
