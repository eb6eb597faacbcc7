import { onBackPress, usePage } from '@/platform/page-hooks'
import { goBackOrHome, topPage } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'

/**
 * Leaves the page, and asks the user first if `mustConfirm` returns true. `onDiscard` is called if the user agrees to
 * lose the changes.
 */
export function useLeaving(mustConfirm: () => boolean, onDiscard: () => unknown) {
  const page = usePage()

  async function leave() {
    if (topPage()?.opener === page.opener) await goBackOrHome()
  }

  async function confirmAndLeave() {
    if (!(await showConfirm('当前内容未保存,确定要退出吗？'))) return
    onDiscard()
    await leave()
  }

  onBackPress(() => {
    if (!mustConfirm()) return false
    void confirmAndLeave()
    return true
  })

  return { leave, leaveOrAsk: () => (mustConfirm() ? confirmAndLeave() : leave()) }
}
