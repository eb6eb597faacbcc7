import { promiseTimeout } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { resolveAssetUrl } from '@/shell/asset-url'
import type { Session } from '../session/useSession'
import { chatStyle } from './style-values'
import { useSettings } from './useSettings'
import { useWallpaper } from './useWallpaper'

/** The longest time that the chat waits for its colours. It waits so that they do not change in front of the user. */
const maxWaitMs = 3000

export function useAppearance(session: Session) {
  const uiSettings = useSettings(session)
  const { theme, wallpaper, ...wallpaperActions } = useWallpaper(session, uiSettings)
  const isAppearanceReady = ref(false)

  watch(session.state, async (state) => {
    isAppearanceReady.value = false
    if (state !== 'open') return
    await Promise.race([
      Promise.all([uiSettings.loadChatUi(), wallpaperActions.analyzeChatWallpaper()]),
      promiseTimeout(maxWaitMs),
    ])
    isAppearanceReady.value = true
  })

  return {
    ...uiSettings,
    ...wallpaperActions,
    isAppearanceReady,
    wallpaper,
    style: computed(() =>
      chatStyle(uiSettings.settings.value, theme.value, resolveAssetUrl(wallpaper.value)),
    ),
  }
}
