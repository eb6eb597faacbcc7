import { expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'
import { useLayerSaving } from './useLayerSaving'
import { useLayers } from './useLayers'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn(async () => ({})) }))
vi.mock('@/platform/page-hooks', () => ({ onHide: () => {}, onUnload: () => {} }))

it('a speech bubble written by AI no longer counts as generated once the user has rewritten it, even if it is moved later', async () => {
  const layers = useLayers()
  layers.trackRequest()([{ id: 5, layer_type: 'bubble', content: '下雨了', auto_generated: true }], 1)
  const page = { id: 1, page_no: 1 }
  const pages = { list: ref([page]), currentPage: ref(page), setPageFields: () => {} } as unknown as Pages
  const editor = {
    comicKey: 'novel:1',
    projectId: ref(1),
    pages,
    layers,
    pendingSaves: { register: () => {} },
    showEditorMessage: vi.fn(),
  }
  const { changeLayer, saveLayers } = effectScope().run(() => useLayerSaving(editor))!

  changeLayer(5, { content: '雨停了' })
  await saveLayers()
  changeLayer(5, { position_json: { top: 50, left: 20, width: 30, height: 12 } })
  await saveLayers()
  const mine = { extra_json: { auto_generated: false } }
  expect(vi.mocked(callComicAction).mock.calls.map(([, body]) => body)).toMatchObject([mine, mine])
})

it('a line break at the end of a text stays on the screen when the page is loaded again, even if the service has removed it', () => {
  const layers = useLayers()
  const show = (content: string) => layers.trackRequest()([{ id: 5, layer_type: 'text', content }], 1)
  show('雨停了')
  const typed = { ...layers.findLayer(5)!, content: '雨停了\n' }
  layers.markSaved(typed, typed)
  show('雨停了')
  expect(layers.findLayer(5)!.content).toBe('雨停了\n')
  show('天晴了')
  expect(layers.findLayer(5)!.content).toBe('天晴了')
})
