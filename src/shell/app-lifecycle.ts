import { listenAppEvent } from '@/platform/events'
import { hasPhonePlugins } from '@/platform/runtime'
import { AppUpdater } from './app-updater'
import { showAlert } from './dialogs'
import { minorMode } from './youth-mode/youth-mode'
import { PageCache } from './page-cache'
import { forgetSearches } from './search-history'
import { unreadPoller } from './unread-poller'

const checkInterval = 1_800_000
const checkDelayMs = 2000
/** Pages whose cached data belongs to the signed-in user. It is deleted when the user logs out. */
const privatePages = ['novels']

export type AppLifecycle = ReturnType<typeof createAppLifecycle>

/**
 * What runs in the background of the whole app: update checks, the unread counter and youth mode. `AppRoot` calls
 * these functions when the app is launched, shown, hidden or closed.
 */
export function createAppLifecycle() {
  let lastCheckTime = 0
  let stopListening: (() => void) | undefined
  let intervalTimer: ReturnType<typeof setInterval> | undefined
  let checkTimer: ReturnType<typeof setTimeout> | undefined

  /** Does nothing while an earlier check is waiting or running, so that the update page does not open twice. */
  function checkAppUpdate() {
    checkTimer ??= setTimeout(async () => {
      await AppUpdater.checkUpdate()
      lastCheckTime = Date.now()
      checkTimer = undefined
    }, checkDelayMs)
  }

  function checkAppUpdateIfNeeded() {
    if (Date.now() - lastCheckTime >= checkInterval) checkAppUpdate()
  }

  function startPeriodicCheck() {
    clearInterval(intervalTimer)
    intervalTimer = setInterval(checkAppUpdate, checkInterval)
  }

  return {
    onLaunch() {
      // Without the address of the service, an installed app would send all requests to itself.
      if (hasPhonePlugins && !import.meta.env.VITE_SERVICE_ORIGIN)
        void showAlert('安装包缺少服务地址：构建时需要设置 VITE_SERVICE_ORIGIN。')
      stopListening = listenAppEvent('user:logout', () => {
        privatePages.forEach((page) => new PageCache(page).clear())
        forgetSearches()
      })
      minorMode.startListening()
      minorMode.loadSettings().catch(() => {})
      unreadPoller.start()
      checkAppUpdate()
      startPeriodicCheck()
    },
    onShow() {
      checkAppUpdateIfNeeded()
      unreadPoller.refresh()
      minorMode.onShow().catch(() => {})
    },
    onHide() {
      minorMode.pauseHeartbeat()
    },
    teardown() {
      stopListening?.()
      clearInterval(intervalTimer)
      clearTimeout(checkTimer)
      unreadPoller.stop()
    },
  }
}
