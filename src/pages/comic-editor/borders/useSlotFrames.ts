import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'

/**
 * Loads the lines around the pictures of the open page, as the service draws them. They come as several transparent
 * images, one for each slot (a place for a picture on the page).
 */
export function useSlotFrames({ projectId, pages }: { projectId: Ref<Id | undefined>; pages: Pages }) {
  const openPageId = computed(() => pages.currentPage.value?.id)
  /** The URL of each frame image, by the index of its slot. */
  const slotFramePngs = shallowRef<Record<string, string>>({})
  /** Whether the frame was changed after the images in `slotFramePngs` were drawn. */
  const areFramesOutdated = ref(false)

  const newest = useNewestRequest()
  /** Loads new frame images. The old ones stay visible while the new ones are loading. */
  async function fetchSlotFrames(page_id: Id) {
    const body = { project_id: projectId.value, page_id }
    const reply = await newest(callComicAction('render_page_slot_frames', body).catch(() => null))
    if (!reply?.frames || openPageId.value !== page_id) return
    slotFramePngs.value = { ...slotFramePngs.value, ...reply.frames }
    areFramesOutdated.value = false
  }

  /**
   * Loads the frame images again if `pageId` is the open page and has a frame. Call this when the lines of the frame
   * have changed, or the pictures of the shots.
   */
  function refreshSlotFrames(pageId: Id) {
    if (`${pageId}` === `${openPageId.value}` && pages.currentPage.value?.frame_json)
      void fetchSlotFrames(pageId)
  }

  const layout = computed(() => pages.currentPage.value?.layout_code)
  // Another page or layout has other slots, so the old frame images do not fit.
  watch([openPageId, layout], () => {
    slotFramePngs.value = {}
    areFramesOutdated.value = false
  })
  // A reopened page may have a new shot, and its slot has no frame image yet. So load the frame images again.
  watch([openPageId, layout, pages.isPageLoading], ([id, , isLoading]) => {
    if (id !== undefined && !isLoading) refreshSlotFrames(id)
  })

  return {
    slotFramePngs,
    areFramesOutdated,
    refreshSlotFrames,
  }
}
