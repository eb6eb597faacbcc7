import { ref, shallowRef } from 'vue'
import type { WritingReply } from '../../../records'
import { requireLogin } from '../../../session'

export type Drawer = 'original' | 'editor-note' | 'artwork' | 'replies' | 'gifts'

interface DrawerOptions {
  tell: (text: string) => void
  /** Nobody leaves what is on its way. */
  isHeld: () => boolean
  /** What stands in them belongs to the shown manuscript. */
  loadDetail: () => unknown
}

/** One is open at a time, and a report lies above it. */
export function useDrawers({ tell, isHeld, loadDetail }: DrawerOptions) {
  const drawer = ref<Drawer>()
  function openDrawer(name: Drawer) {
    if (name === 'gifts' && !requireLogin(tell)) return
    tell('')
    drawer.value = name
    void loadDetail()
  }
  function closeDrawer() {
    if (isHeld()) return
    drawer.value = undefined
    tell('')
  }

  /** The picture that is looked at, from 0. */
  const picture = ref(0)
  function openArtwork(place: number) {
    picture.value = place
    openDrawer('artwork')
  }

  /** A comment, or the manuscript itself. */
  const reported = shallowRef<WritingReply | 'manuscript'>()
  function openReport(what: WritingReply | 'manuscript') {
    if (!requireLogin(tell)) return
    tell('')
    reported.value = what
    void loadDetail()
  }
  const closeReport = () => void (isHeld() || (reported.value = undefined))

  return { drawer, openDrawer, closeDrawer, picture, openArtwork, reported, openReport, closeReport }
}
