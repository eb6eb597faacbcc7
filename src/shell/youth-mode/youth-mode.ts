import { showGlobalToast } from '@/platform/dialogs'
import { listenAppEvent } from '@/platform/events'
import { onStackChange } from '@/platform/pages'
import { hasLoginToken } from '../login-gates'
import { inRange } from './block-rules'
import { minorModeRequest } from './client'
import { createYouthModeController } from './controller'
import { createGuardian } from './guardian'
import {
  ALLOWED_EXACT,
  ALLOWED_PREFIX,
  enforceRouteNow,
  goDiscoverArticle,
  isAllowed,
  goBackIfForbidden,
} from './page-rules'
import { minorModeState } from './state'

const toast = (text: string, duration?: number) => showGlobalToast(text, { duration })
const controller = createYouthModeController({
  state: minorModeState,
  request: minorModeRequest,
  toast,
  enforceRouteNow,
})
const showLimitsToast = () => toast('未成年人模式下仅可浏览「文章分享」')
let isListening = false

/**
 * Youth mode, which limits what minors can read and for how long. Code that only needs its state or its page rules
 * imports those from the other files of this folder, which load faster.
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
  checkDiscoverTab(key: string) {
    if (!minorModeState.on || key === 'article') return true
    controller.logHit('block_hit', `发现页越界切换：${key}`)
    showLimitsToast()
    return false
  },

  startListening() {
    if (isListening) return
    isListening = true
    listenAppEvent('user:logout', controller.onLogout)
    listenAppEvent('loginExpired', controller.onLoginChange)
    listenAppEvent('loginSuccess', controller.onLoginChange)
    onStackChange(() => goBackIfForbidden() && showLimitsToast())
  },
}
