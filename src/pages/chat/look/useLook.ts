import { promiseTimeout } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { resolveAssetUrl } from '@/shell/asset-url'
import type { Session } from '../session/useSession'
import { chatStyle } from './style-values'
import { useSettings } from './useSettings'
import { useWallpaper } from './useWallpaper'

/** A chat is not shown in colours that change at once, unless those that suit it take longer than this. */
const longestWait = 3000

export function useLook(session: Session) {
  const ui = useSettings(session)
  const { theme, wallpaper, ...paper } = useWallpaper(session, ui)
  /** From then on the chat can be shown. */
  const isKnown = ref(false)

  watch(session.state, async (state) => {
    isKnown.value = false
    if (state !== 'open') return
    await Promise.race([
      Promise.all([ui.loadChatUi(), paper.analyzeChatWallpaper()]),
      promiseTimeout(longestWait),
    ])
    isKnown.value = true
  })

  return {
    ...ui,
    ...paper,
    isKnown,
    wallpaper,
    style: computed(() => chatStyle(ui.settings.value, theme.value, resolveAssetUrl(wallpaper.value))),
  }
}
