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
  /**
   * The URLs of the images that show the lines around the pictures. The key is the index of the slot, the place of a
   * picture on the page.
   */
  const slotFramePngs = shallowRef<Record<string, string>>({})
  /** Whether the user has changed the lines around the pictures since `slotFramePngs` was loaded. */
  const areFramesOutdated = ref(false)

  const ifNewest = useNewestRequest()
  /**
   * Loads new images of the lines around the pictures. The old images stay visible while the new ones are loading.
   */
  async function fetchSlotFrames(page_id: Id) {
    const body = { project_id: projectId.value, page_id }
    const reply = await ifNewest(callComicAction('render_page_slot_frames', body).catch(() => null))
    if (!reply?.frames || openPageId.value !== page_id) return
    slotFramePngs.value = { ...slotFramePngs.value, ...reply.frames }
    areFramesOutdated.value = false
  }

  /**
   * Loads the lines around the pictures again, after the lines or the pictures have changed. Does nothing if `pageId`
   * is not the open page, or if the page has no such lines.
   */
  function refreshSlotFrames(pageId: Id) {
    if (`${pageId}` === `${openPageId.value}` && pages.currentPage.value?.frame_json)
      void fetchSlotFrames(pageId)
  }

  const layout = computed(() => pages.currentPage.value?.layout_code)
  // The images of the lines (`slotFramePngs`) are made for one page in one layout, so they are removed when the user
  // opens another page or changes the layout.
  watch([openPageId, layout], () => {
    slotFramePngs.value = {}
    areFramesOutdated.value = false
  })
  // Loads the lines around the pictures when a page has opened. Loads them again after each reload of the page,
  // because they have to fit its pictures, which may have changed.
  watch([openPageId, layout, pages.isPageLoading], ([id, , isLoading]) => {
    if (id !== undefined && !isLoading) refreshSlotFrames(id)
  })
  // Loads the lines around the pictures when the user returns to the editor, but only if they were changed on another
  // device. After a change on this device, `areFramesOutdated` is true, and `refreshSlotFrames` is called anyway.
  const storedFrame = computed(() => JSON.stringify(pages.currentPage.value?.frame_json))
  watch(storedFrame, () => {
    if (!areFramesOutdated.value && !pages.isPageLoading.value) refreshSlotFrames(openPageId.value!)
  })

  return {
    slotFramePngs,
    areFramesOutdated,
    refreshSlotFrames,
  }
}
