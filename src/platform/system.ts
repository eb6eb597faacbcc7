import { version } from '../../package.json'
import { appBridge } from './app-bridge'
import { hasPhonePlugins, platform } from './runtime'

/**
 * Resolves with the whole module, because a promise cannot resolve with the plugin itself. The plugin has a function
 * for every name, even `then`, so the promise would take it for another promise and wait forever.
 */
const loadAppPlugin = () => import('@capacitor/app')

export interface SystemInfo {
  platform: 'web' | 'android' | 'ios'
  safeArea: { top: number; bottom: number }
  version: string
  versionCode: number
}

/**
 * Returns a number that rises with every version. Version 1.2.5 was released with the number 125, and the others
 * continue from there.
 */
export function versionCodeOf(version: string) {
  const [major = 0, minor = 0, patch = 0] = version.split('.').map(Number)
  return major * 10_000 + minor * 100 + patch - 10_080
}

/** The version of the web files that are running. After an update they can be newer than the installed app. */
const runningVersion = { version, versionCode: versionCodeOf(version) }

export function systemInfo(): SystemInfo {
  const style = getComputedStyle(document.documentElement)
  const inset = (side: string) => parseFloat(style.getPropertyValue(`--safe-${side}`)) || 0
  return {
    platform,
    safeArea: { top: inset('top'), bottom: inset('bottom') },
    ...runningVersion,
  }
}

/** Addresses with these schemes can run code or read files. */
const refusedSchemes =
  /^(javascript|vbscript|data|blob|file|filesystem|content|intent|about|view-source|android-app):/

/**
 * Opens an address outside of the app: a web page in the browser, other addresses in the app to which they belong.
 * Returns false if the address is invalid or dangerous.
 */
export function openExternal(address: string): boolean {
  let target: URL
  try {
    target = new URL(address)
  } catch {
    return false
  }
  const { protocol, href: url } = target
  if (refusedSchemes.test(protocol)) return false
  if (hasPhonePlugins)
    void import('@capacitor/app-launcher').then(({ AppLauncher }) => AppLauncher.openUrl({ url }))
  else if (/^https?:$/.test(protocol)) open(url, '_blank', 'noopener')
  else location.href = url
  return true
}

/** Opens a web page in the phone's browser. Resolves with false if the browser did not open. */
export async function openSystemBrowser(url: string): Promise<boolean> {
  if (hasPhonePlugins)
    return (await (await import('@capacitor/app-launcher')).AppLauncher.openUrl({ url })).completed
  const tab = open(url, '_blank')
  if (tab) tab.opener = null
  return tab !== null
}

async function openBrowserAndWait(url: string) {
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

/**
 * Shows a web page in a browser above the app, and resolves when the user closes it. Undefined if the app itself runs
 * in a browser.
 */
export const openInAppBrowser = hasPhonePlugins ? openBrowserAndWait : undefined

/**
 * Whether every web page in an iframe can send messages to the app. On phones, `hosted-page.js` is added to each of
 * them for this purpose.
 */
export const framedPagesSendMessages = 'framedPagesAnswer' in globalThis

export async function copyText(text: string): Promise<void> {
  if (appBridge.copyText) return appBridge.copyText(text)
  if (hasPhonePlugins) return (await import('@capacitor/clipboard')).Clipboard.write({ string: text })
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  // Without HTTPS there is no `navigator.clipboard`, so the text is copied out of a temporary field.
  const area = document.createElement('textarea')
  area.value = text
  document.body.append(area)
  area.select()
  const copied = document.execCommand('copy')
  area.remove()
  if (!copied) throw new Error('copy:fail')
}

export function vibrate() {
  if (!hasPhonePlugins) return void navigator.vibrate?.(15)
  void import('@capacitor/haptics').then(({ Haptics, ImpactStyle }) =>
    Haptics.impact({ style: ImpactStyle.Light }),
  )
}

export function hideKeyboard() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/**
 * Whether a key press belongs to an input method, for example because it chooses a Chinese character. Usually
 * `isComposing` is true then. In Safari, it is already false for the key that ends the input, but this key has the
 * code 229.
 */
export const isImeKey = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/**
 * Sets the colours of the status bar. On Android, the status bar is white, unless the page reaches behind it
 * (`safeArea.top`). Light text could not be read on white, so dark text is used there.
 */
export function setStatusBar(text: 'dark' | 'light', background?: string) {
  if (background) document.querySelector('meta[name=theme-color]')?.setAttribute('content', background)
  if (!hasPhonePlugins) return
  void import('@capacitor/status-bar').then(async ({ StatusBar, Style }) => {
    const isColoured = platform === 'ios' || systemInfo().safeArea.top > 0
    // The plugin names a style after the background: `Dark` means light text.
    await StatusBar.setStyle({ style: text === 'light' && isColoured ? Style.Dark : Style.Light })
    if (background && platform === 'ios') await StatusBar.setBackgroundColor({ color: background })
  })
}

/**
 * Hides the screen that the phone shows while the app starts. Do not wait for the first page to be drawn: Android
 * draws nothing until this screen is hidden. Errors are ignored, because an update may bring this code to an older
 * installed app, which lacks the plugin.
 */
export function hideSplashScreen() {
  if (!hasPhonePlugins) return
  void import('@capacitor/splash-screen').then(({ SplashScreen }) => SplashScreen.hide()).catch(() => {})
}

/**
 * Puts the app into the background on Android; iOS does not allow that. In a browser, it tries to close the window,
 * which only works if a script has opened that window.
 */
export function leaveApp() {
  if (platform === 'android') void loadAppPlugin().then(({ App }) => App.minimizeApp())
  else if (!hasPhonePlugins) close()
}

/** Removes the page from the address, so that the app starts on its first page, and reloads. */
export function restartApp() {
  history.replaceState(history.state, '', location.pathname + location.search)
  location.reload()
}
