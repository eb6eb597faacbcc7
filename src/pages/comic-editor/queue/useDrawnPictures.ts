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

/** Brings what the service has drawn onto the open page. */
export function useDrawnPictures({ projectId, pages, shots }: Editor) {
  let isBehind = false

  async function showDrawn() {
    isBehind = true
    // What is on its way was asked for earlier, and would take the new pictures away again.
    await until(pages.opening).toBe(false)
    const fields = { project_id: projectId.value, page_id: pages.currentPage.value?.id }
    const [reply] = await Promise.all([
      fields.page_id && callComicAction('list_shots', fields),
      pages.reload(),
    ])
    for (const shot of listOrEmpty<ComicShot>(reply?.shots)) shots.showPicture(shot)
    isBehind = false
  }

  return {
    showDrawn,
    /** Something has changed that the page does not show. */
    fallBehind: () => void (isBehind = true),
    catchUp: async () => void (isBehind && (await showDrawn())),
  }
}
