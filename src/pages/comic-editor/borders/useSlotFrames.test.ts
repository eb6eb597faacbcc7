import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import type { ComicPage } from '@/api/records/comics'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'
import { useSlotFrames } from './useSlotFrames'

vi.mock('../calls/comic-action', () => ({ callComicAction: vi.fn() }))

it('the frame pictures of a comic page are loaded again when its layout or frame changes or the page is reopened', async () => {
  const page = { id: 1, page_no: 1, layout_code: 'grid', frame_json: {} }
  const currentPage = ref<ComicPage>()
  const isPageLoading = ref(false)
  const pages = { currentPage, isPageLoading } as unknown as Pages
  const { slotFramePngs } = effectScope().run(() => useSlotFrames({ projectId: ref(1), pages }))!
  const show = async (layout_code: string, frames: object) => {
    vi.mocked(callComicAction).mockResolvedValue({ frames })
    currentPage.value = { ...page, layout_code }
    await nextTick()
    await vi.waitFor(() => expect(slotFramePngs.value).toEqual(frames))
  }
  await show('grid', { 0: 'upper.png', 1: 'lower.png' })
  await show('full', { 0: 'whole.png' })

  isPageLoading.value = true
  await nextTick()
  isPageLoading.value = false
  await show('full', { 0: 'whole.png', 1: 'new.png' })

  const requestCount = vi.mocked(callComicAction).mock.calls.length
  currentPage.value = { ...currentPage.value!, frame_json: {} }
  await nextTick()
  expect(callComicAction).toHaveBeenCalledTimes(requestCount)
  currentPage.value = { ...currentPage.value!, frame_json: { rotate: 5 } }
  await nextTick()
  expect(callComicAction).toHaveBeenCalledTimes(requestCount + 1)
})
