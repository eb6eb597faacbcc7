import { ref, shallowRef } from 'vue'
import type { PostComment } from '../../../records'
import { requireLogin } from '../../../session'

export type DrawerName = 'original' | 'editor-note' | 'artwork' | 'replies' | 'gifts'

interface DrawerOptions {
  showMessage: (text: string) => void
  /** While something is being sent, no sheet can be closed. */
  isSending: () => boolean
  /** Loads the details of the shown manuscript, which all sheets need. */
  loadDetail: () => unknown
}

/**
 * The sheets about the shown manuscript, such as its comments and gifts. Only one is open at a time, but the report
 * form can open on top of it.
 */
export function useDrawers({ showMessage, isSending, loadDetail }: DrawerOptions) {
  const currentDrawer = ref<DrawerName>()
  function openDrawer(name: DrawerName) {
    if (name === 'gifts' && !requireLogin(showMessage)) return
    showMessage('')
    currentDrawer.value = name
    void loadDetail()
  }
  function closeDrawer() {
    if (isSending()) return
    currentDrawer.value = undefined
    showMessage('')
  }

  const pictureIndex = ref(0)
  function openReelArtwork(index: number) {
    pictureIndex.value = index
    openDrawer('artwork')
  }

  /** The comment that is being reported, or `manuscript` for the manuscript itself. */
  const reportTarget = shallowRef<PostComment | 'manuscript'>()
  function startReport(target: PostComment | 'manuscript') {
    if (!requireLogin(showMessage)) return
    showMessage('')
    reportTarget.value = target
    void loadDetail()
  }
  const closeReport = () => void (isSending() || (reportTarget.value = undefined))

  return {
    currentDrawer,
    openDrawer,
    closeDrawer,
    pictureIndex,
    openReelArtwork,
    reportTarget,
    startReport,
    closeReport,
  }
}
