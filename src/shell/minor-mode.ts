import { showGlobalToast } from '@/platform/dialogs'
import { listenAppEvent } from '@/platform/events'
import { onStackChange } from '@/platform/pages'
import { hasLoginToken } from './login-gates'
import { inRange } from './youth-mode/block-rules'
import { minorModeRequest } from './youth-mode/client'
import { createController } from './youth-mode/controller'
import { createGuardian } from './youth-mode/guardian'
import {
  ALLOWED_EXACT,
  ALLOWED_PREFIX,
  enforceRouteNow,
  goDiscoverArticle,
  isAllowed,
  turnsBack,
} from './youth-mode/page-rules'
import { minorModeState } from './youth-mode/state'

const toast = (text: string, duration = 2200) => showGlobalToast(text, { duration })
const controller = createController({
  state: minorModeState,
  request: minorModeRequest,
  toast,
  enforceRouteNow,
})
const tellLimits = () => toast('未成年人模式下仅可浏览「文章分享」')
let isInstalled = false

/** Youth mode of the app. Pages that need no more than its state or its rules read those by themselves. */
export const minorMode = {
  ALLOWED_EXACT,
  ALLOWED_PREFIX,
  isAllowed,
  enforceRouteNow,
  goDiscoverArticle,
  ...controller,
  ...createGuardian(controller),
  inRange,
  toast,
  isOn: () => minorModeState.on,
  isLoggedIn: hasLoginToken,

  /** Asked by the discover page before it shows a tab. False when youth mode refuses it; the user is told. */
  allowsDiscoverTab(key: string) {
    if (!minorModeState.on || key === 'article') return true
    controller.logHit('block_hit', `发现页越界切换：${key}`)
    tellLimits()
    return false
  },

  install() {
    if (isInstalled) return
    isInstalled = true
    listenAppEvent('user:logout', controller.onLogout)
    listenAppEvent('loginEnded', controller.noteLogin)
    listenAppEvent('loginSuccess', controller.noteLogin)
    onStackChange(() => turnsBack() && tellLimits())
  },
}
