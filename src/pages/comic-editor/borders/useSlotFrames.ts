import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import type { Id } from '@/api/records/reply'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'

/** The frame of the open page as the service draws it, a picture for each slot. */
export function useSlotFrames({ projectId, pages }: { projectId: Ref<Id | undefined>; pages: Pages }) {
  const openPage = computed(() => pages.currentPage.value?.id)
  /** By the place of the slot. */
  const slotFramePngs = shallowRef<Record<string, string>>({})
  /** They show a frame that has been changed since. */
  const isOutdated = ref(false)

  const newest = useNewestRequest()
  /** The former pictures stay until there are new ones. */
  async function fetchSlotFrames(page_id: Id) {
    const body = { project_id: projectId.value, page_id }
    const reply = await newest(callComicAction('render_page_slot_frames', body).catch(() => null))
    if (!reply?.frames || openPage.value !== page_id) return
    slotFramePngs.value = { ...slotFramePngs.value, ...reply.frames }
    isOutdated.value = false
  }

  /** For a page whose pictures lie differently now. */
  function refreshSlotFrames(page: Id) {
    if (`${page}` === `${openPage.value}` && pages.currentPage.value?.frame_json) void fetchSlotFrames(page)
  }

  const layout = computed(() => pages.currentPage.value?.layout_code)
  // Another layout has other slots.
  watch([openPage, layout], () => {
    slotFramePngs.value = {}
    isOutdated.value = false
  })
  // A page that is opened again may have another shot, whose slot had no frame.
  watch([openPage, layout, pages.opening], ([id, , opening]) => {
    if (id !== undefined && !opening) refreshSlotFrames(id)
  })

  return {
    slotFramePngs,
    isOutdated,
    refreshSlotFrames,
  }
}
