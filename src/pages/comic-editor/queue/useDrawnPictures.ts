import { until } from '@vueuse/core'
import type { Ref } from 'vue'
import type { ComicShot } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listOrEmpty } from '@/api/replies'
import { callComicAction } from '../calls/comic-action'
import type { Pages } from '../page-list/usePages'
import type { Shots } from '../shots/useShots'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  shots: Shots
}

/** Updates the open page with the pictures that the service has finished. */
export function useDrawnPictures({ projectId, pages, shots }: Editor) {
  let isOutdated = false

  async function refreshOpenPageAndShots() {
    isOutdated = true
    // If the page is still opening, wait until its pictures are loaded. They may be older than the pictures that are
    // loaded below, and would replace them if they arrived last.
    await until(pages.isPageLoading).toBe(false)
    const fields = { project_id: projectId.value, page_id: pages.currentPage.value?.id }
    const [reply] = await Promise.all([
      fields.page_id && callComicAction('list_shots', fields),
      pages.reload(),
    ])
    for (const shot of listOrEmpty<ComicShot>(reply?.shots)) shots.updateShotImage(shot)
    isOutdated = false
  }

  return {
    reloadPictures: refreshOpenPageAndShots,
    /** Call this when the service may have new pictures: the next `reloadOutdatedPictures` loads them. */
    markPicturesOutdated: () => void (isOutdated = true),
    reloadOutdatedPictures: async () => {
      if (isOutdated) await refreshOpenPageAndShots()
    },
  }
}
