import { pressBack } from './back'
import { setAppShown } from './pages'
import { leaveApp } from './system'
import { native } from './runtime'

/** Listens to the phone around the app. To be called once, before the first page. */
export async function startPlatform() {
  document.addEventListener('visibilitychange', () => setAppShown(!document.hidden))
  if (!native) return
  const { App } = await import('@capacitor/app')
  await Promise.all([
    App.addListener('pause', () => setAppShown(false)),
    App.addListener('resume', () => setAppShown(true)),
    App.addListener('backButton', () => {
      if (!pressBack()) leaveApp()
    }),
  ])
}
