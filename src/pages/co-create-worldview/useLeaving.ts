import { onBackPress } from '@/platform/page-hooks'
import { reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'

/** The way out, by the page's own button as by the phone's: it gives up the world, and says so. */
export function useLeaving(giveUp: () => void) {
  async function askToLeave() {
    if (!(await showConfirm('返回后将不会保存任何数据，确定要返回吗？'))) return
    giveUp()
    await reLaunch('/pages/novels/novels')
  }

  onBackPress(() => {
    void askToLeave()
    return true
  })

  return { askToLeave }
}
