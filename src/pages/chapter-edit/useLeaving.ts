import { onBackPress, usePage } from '@/platform/page-hooks'
import { goBackOrHome, topPage } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'

/** The ways out of the page. `onGivenUp`: its author leaves the text behind knowingly. */
export function useLeaving(isAtRisk: () => boolean, onGivenUp: () => unknown) {
  const page = usePage()

  async function leave() {
    if (topPage()?.opener === page.opener) await goBackOrHome()
  }

  async function ask() {
    if (!(await showConfirm('当前内容未保存,确定要退出吗？'))) return
    onGivenUp()
    await leave()
  }

  onBackPress(() => {
    if (!isAtRisk()) return false
    void ask()
    return true
  })

  return { leave, leaveOrAsk: () => (isAtRisk() ? ask() : leave()) }
}
