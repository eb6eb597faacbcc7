import { pressBack } from './back'
import { setAppVisible } from './pages'
import { leaveApp } from './system'
import { hasPhonePlugins } from './runtime'

/**
 * Lets pages react to the phone's Back key, and to the app going to the background. Call this once, before the first
 * page opens.
 */
export async function startPlatform() {
  document.addEventListener('visibilitychange', () => setAppVisible(!document.hidden))
  if (!hasPhonePlugins) return
  const { App } = await import('@capacitor/app')
  await Promise.all([
    App.addListener('pause', () => setAppVisible(false)),
    App.addListener('resume', () => setAppVisible(true)),
    App.addListener('backButton', () => {
      if (!pressBack()) leaveApp()
    }),
  ])
}
