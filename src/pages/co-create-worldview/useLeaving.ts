import { useStillWanted } from '@/composables/useStillWanted'
import { onBackPress } from '@/platform/page-hooks'
import { navigateBack, reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'

/** The way out, by the page's own button as by the phone's: it gives up the world, and says so. */
export function useLeaving(giveUp: () => void) {
  const isOpen = useStillWanted()
  let isConfirmed = false

  async function askToLeave() {
    if (!(await showConfirm('返回后将不会保存任何数据，确定要返回吗？')) || isConfirmed) return
    isConfirmed = true
    giveUp()
    void reLaunch('/pages/novels/novels')
    setTimeout(() => isOpen() && navigateBack(), 500)
  }

  onBackPress(() => {
    if (isConfirmed) return false
    void askToLeave()
    return true
  })

  return { askToLeave }
}
