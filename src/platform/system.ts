import { version } from '../../package.json'
import { appBridge } from './app-bridge'
import { native, platform } from './runtime'

/** Plugins travel inside their module: a promise would take one for another promise and wait for it in vain. */
const phoneApp = () => import('@capacitor/app')

export interface SystemInfo {
  platform: 'web' | 'android' | 'ios'
  safeArea: { top: number; bottom: number }
  version: string
  versionCode: number
}

/** Rises with every version. Counted from where 1.2.5, which phones have, is 125. */
export function versionCodeOf(version: string) {
  const [major = 0, minor = 0, patch = 0] = version.split('.').map(Number)
  return major * 10_000 + minor * 100 + patch - 10_080
}

/** Of the resources that run: an update may have made them newer than the installed app. */
const running = { version, versionCode: versionCodeOf(version) }

export function systemInfo(): SystemInfo {
  const style = getComputedStyle(document.documentElement)
  const inset = (side: string) => parseFloat(style.getPropertyValue(`--safe-${side}`)) || 0
  return {
    platform,
    safeArea: { top: inset('top'), bottom: inset('bottom') },
    ...running,
  }
}

/** They run code or read files. */
const refusedSchemes =
  /^(javascript|vbscript|data|blob|file|filesystem|content|intent|about|view-source|android-app):/

/** Hands an address to the system, which may open another app. False for what is no address, or a dangerous one. */
export function openExternal(address: string): boolean {
  let target: URL
  try {
    target = new URL(address)
  } catch {
    return false
  }
  const { protocol, href: url } = target
  if (refusedSchemes.test(protocol)) return false
  if (native) void import('@capacitor/app-launcher').then(({ AppLauncher }) => AppLauncher.openUrl({ url }))
  else if (/^https?:$/.test(protocol)) open(url, '_blank', 'noopener')
  else location.href = url
  return true
}

/** Shows a web page in the system's browser. False when that did not open. */
export async function openSystemBrowser(url: string): Promise<boolean> {
  if (native) return (await (await import('@capacitor/app-launcher')).AppLauncher.openUrl({ url })).completed
  const tab = open(url, '_blank')
  if (tab) tab.opener = null
  return tab !== null
}

async function browseAbove(url: string) {
  const { Browser } = await import('@capacitor/browser')
  let close!: () => void
  const closed = new Promise<void>((resolve) => (close = resolve))
  const listening = await Browser.addListener('browserFinished', close)
  try {
    await Browser.open({ url })
    await closed
  } finally {
    void listening.remove()
  }
}

/** The phone's own browser, above the app until the user closes it. Where the app runs in a browser there is none. */
export const openInAppBrowser = native ? browseAbove : undefined

/** The phone's shell runs `hosted-page.js` in every frame: pages that have come answer the app. */
export const framedPagesSendMessages = 'framedPagesAnswer' in globalThis

export async function copyText(text: string): Promise<void> {
  if (appBridge.copyText) return appBridge.copyText(text)
  if (native) return (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  // Browsers hide the clipboard from pages that were not served securely.
  const area = document.createElement('textarea')
  area.value = text
  document.body.append(area)
  area.select()
  const copied = document.execCommand('copy')
  area.remove()
  if (!copied) throw new Error('copy:fail')
}

/** One short, light tick. */
export function vibrate() {
  if (!native) return void navigator.vibrate?.(15)
  void import('@capacitor/haptics').then(({ Haptics, ImpactStyle }) =>
    Haptics.impact({ style: ImpactStyle.Light }),
  )
}

export function hideKeyboard() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/** Whether a key chooses a word that is being typed. WebKit tells of it when the word is done, as key 229. */
export const isImeKey = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/**
 * The colour of the status bar's text, and of what lies behind it. Android colours nothing there: its text is light
 * only where the page itself lies behind it.
 */
export function setStatusBar(text: 'dark' | 'light', background?: string) {
  if (background) document.querySelector('meta[name=theme-color]')?.setAttribute('content', background)
  if (!native) return
  void import('@capacitor/status-bar').then(async ({ StatusBar, Style }) => {
    const isColoured = platform === 'ios' || systemInfo().safeArea.top > 0
    // The plugin names a style after the background.
    await StatusBar.setStyle({ style: text === 'light' && isColoured ? Style.Dark : Style.Light })
    if (background && platform === 'ios') await StatusBar.setBackgroundColor({ color: background })
  })
}

/** Before a frame is drawn: Android draws none behind it. Some installed apps came without the plugin. */
export function hideSplashScreen() {
  if (!native) return
  void import('@capacitor/splash-screen').then(({ SplashScreen }) => SplashScreen.hide()).catch(() => {})
}

/** Android puts the app away as it stands; iOS and browsers leave that to the user. */
export function leaveApp() {
  if (platform === 'android') void phoneApp().then(({ App }) => App.minimizeApp())
  else if (!native) close()
}

/** Starts the app anew on its first page. */
export function restartApp() {
  history.replaceState(history.state, '', location.pathname + location.search)
  location.reload()
}
