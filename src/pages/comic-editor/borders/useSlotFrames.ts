import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'

/** Loads the frame of the open page as the service draws it: one picture for each slot. */
export function useSlotFrames({ projectId, pages }: { projectId: Ref<Id | undefined>; pages: Pages }) {
  const openPageId = computed(() => pages.currentPage.value?.id)
  /** The address of each picture, by the index of its slot. */
  const slotFramePngs = shallowRef<Record<string, string>>({})
  /** Whether the frame was changed after the pictures in `slotFramePngs` were drawn. */
  const isOutdated = ref(false)

  const newest = useNewestRequest()
  /** Loads new pictures of the frame. The old ones stay visible while the new ones are loading. */
  async function fetchSlotFrames(page_id: Id) {
    const body = { project_id: projectId.value, page_id }
    const reply = await newest(callComicAction('render_page_slot_frames', body).catch(() => null))
    if (!reply?.frames || openPageId.value !== page_id) return
    slotFramePngs.value = { ...slotFramePngs.value, ...reply.frames }
    isOutdated.value = false
  }

  /**
   * Loads the pictures of the frame again if `page` is open and has a frame. Call this when the frame or the pictures
   * below it have changed.
   */
  function refreshSlotFrames(page: Id) {
    if (`${page}` === `${openPageId.value}` && pages.currentPage.value?.frame_json) void fetchSlotFrames(page)
  }

  const layout = computed(() => pages.currentPage.value?.layout_code)
  // Another page or layout has other slots, so the old pictures do not fit.
  watch([openPageId, layout], () => {
    slotFramePngs.value = {}
    isOutdated.value = false
  })
  // A reopened page may have a new shot, whose slot has no frame yet. So load the pictures of the frame again.
  watch([openPageId, layout, pages.opening], ([id, , opening]) => {
    if (id !== undefined && !opening) refreshSlotFrames(id)
  })

  return {
    slotFramePngs,
    isOutdated,
    refreshSlotFrames,
  }
}
