import { listenAppEvent } from '@/platform/events'
import { native } from '@/platform/runtime'
import { AppUpdater } from './app-updater'
import { showAlert } from './dialogs'
import { minorMode } from './minor-mode'
import { PageCache } from './page-cache'
import { forgetSearches } from './search-history'
import { unreadPoller } from './unread-poller'

const checkInterval = 1_800_000
const checkDelay = 2000
/** Pages whose caches hold what belongs to one user. */
const privatePages = ['novels']

export type AppLifecycle = ReturnType<typeof createAppLifecycle>

/** What runs for the whole app, in step with its coming and going. */
export function createAppLifecycle() {
  let lastCheckTime = 0
  let stopListening: (() => void) | undefined
  let intervalTimer: ReturnType<typeof setInterval> | undefined
  let checkTimer: ReturnType<typeof setTimeout> | undefined

  /** A check that still waits or runs counts as the last one, so that no two open the update page. */
  function checkAppUpdate() {
    checkTimer ??= setTimeout(async () => {
      await AppUpdater.checkUpdate()
      lastCheckTime = Date.now()
      checkTimer = undefined
    }, checkDelay)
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
      // On a phone the app would ask itself for everything.
      if (native && !import.meta.env.VITE_SERVICE_ORIGIN)
        void showAlert('安装包缺少服务地址：构建时需要设置 VITE_SERVICE_ORIGIN。')
      stopListening = listenAppEvent('user:logout', () => {
        privatePages.forEach((page) => new PageCache(page).clear())
        forgetSearches()
      })
      minorMode.install()
      minorMode.init().catch(() => {})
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
