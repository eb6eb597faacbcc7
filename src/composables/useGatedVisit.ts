import { onLoad, onShow } from '@/platform/page-hooks'
import { requireLoginOrLeave } from '@/shell/login-gates'

/**
 * For a page that nobody sees without a login: `enter` runs once there is one, `refresh` each time its reader comes
 * back. `action` says in the question of a login what it is for.
 */
export function useGatedVisit(action: string, { enter, refresh }: { enter(): void; refresh(): void }) {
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
    if (isEntered) refresh()
    else begin()
  })
}
