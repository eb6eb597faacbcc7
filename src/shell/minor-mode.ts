import { reactive } from 'vue'
import { showGlobalToast } from '@/platform/dialogs'
import { reLaunch, redirectTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

const articleTab = '/pages/discover/discover?tab=article'

/** Youth mode cannot be turned on yet, so it is off for everyone; whoever reads it already obeys it. */
export const minorModeState = reactive({ on: false })

export const minorMode = {
  state: minorModeState,
  isOn: () => minorModeState.on,
  install() {},
  init: async () => minorModeState,
  async onShow() {},
  pauseHeartbeat() {},
  toast: (text: string, duration = 2200) => showGlobalToast(text, { duration }),
  /** Only a mode that is on has anything to report. */
  logHit: (() => {}) as (kind: string, detail?: string) => void,
  openEnablePanel: () => minorMode.toast('未成年人模式正在建设中'),
  async goDiscoverArticle() {
    try {
      setStorage('__pending_discover_tab', 'article')
    } catch {
      // The address below names the tab as well.
    }
    await redirectTo(articleTab).catch(() => reLaunch(articleTab))
  },
}
