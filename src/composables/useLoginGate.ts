import { onLoad, onShow } from '@/platform/page-hooks'
import { requireLoginOrLeave } from '@/shell/login-gates'

/**
 * For pages that need a login. Asks guests to sign in, and leaves the page if they decline. `enter` runs once the
 * user is signed in, `onReturn` each time they come back to the page. `action` tells guests what they need the login
 * for, such as 查看故事详情.
 */
export function useLoginGate(action: string, { enter, onReturn }: { enter(): void; onReturn(): void }) {
  let isEntered = false
  function begin() {
    isEntered = true
    enter()
  }
  onLoad(async () => {
    if (await requireLoginOrLeave(action)) begin()
  })

  let isFirstShow = true
  onShow(async () => {
    if (isFirstShow) return void (isFirstShow = false)
    if (!(await requireLoginOrLeave(action, { silent: true }))) return
    if (isEntered) onReturn()
    else begin()
  })
}
