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
  leaveForbiddenPage,
} from './youth-mode/page-rules'
import { minorModeState } from './youth-mode/state'

const toast = (text: string, duration = 2200) => showGlobalToast(text, { duration })
const controller = createController({
  state: minorModeState,
  request: minorModeRequest,
  toast,
  enforceRouteNow,
})
const showLimitsToast = () => toast('未成年人模式下仅可浏览「文章分享」')
let isInstalled = false

/**
 * Youth mode, which limits what minors can read and for how long. Code that only needs its state or its page rules
 * imports those from `youth-mode/`, which loads faster.
 */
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

  /**
   * Whether the discover page may show a tab. If youth mode forbids the tab, the user is told and the attempt is
   * logged.
   */
  allowsDiscoverTab(key: string) {
    if (!minorModeState.on || key === 'article') return true
    controller.logHit('block_hit', `发现页越界切换：${key}`)
    showLimitsToast()
    return false
  },

  install() {
    if (isInstalled) return
    isInstalled = true
    listenAppEvent('user:logout', controller.onLogout)
    listenAppEvent('loginEnded', controller.onLoginChange)
    listenAppEvent('loginSuccess', controller.onLoginChange)
    onStackChange(() => leaveForbiddenPage() && showLimitsToast())
  },
}
