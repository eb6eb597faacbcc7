import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { useNewest } from '@/composables/useNewest'
import { showAlert } from '@/shell/dialogs'
import { tellOutcome } from '@/shell/tell-outcome'
import type { Session } from '../session/useSession'
import { findTheme } from './find-theme'
import { defaultTheme } from './theme'
import type { Settings } from './useSettings'

/** The picture behind a chat, and the colours that suit it. */
export function useWallpaper({ session, character }: Session, settings: Settings) {
  const wallpaper = computed(
    () =>
      session.value.wallpaper_url || character.value.portrait_url || character.value.portrait_thumb_url || '',
  )
  const theme = shallowRef(defaultTheme)
  const newest = useNewest()
  /** The one that is being hung up. */
  const next = ref('')

  async function analyzeChatWallpaper() {
    theme.value = (await newest(findTheme(wallpaper.value))) ?? theme.value
  }

  async function hangUp(wallpaper_url: string) {
    const request = api.updateChatWallpaper({ session_id: session.value.id, wallpaper_url })
    const words = { refused: '设置失败', failed: '设置失败，请重试', tell: showAlert }
    if (!(await tellOutcome(request, words))) return false
    session.value = { ...session.value, wallpaper_url }
    settings.resetForWallpaper()
    await analyzeChatWallpaper()
    return true
  }

  /** True once the wallpaper is there. Of several in quick succession the last one counts. */
  async function chooseWallpaper(address: string) {
    const isBusy = next.value !== ''
    next.value = address
    if (isBusy) return false
    // What is still being saved belongs to the wallpaper before.
    await settings.saved()
    let sent: string
    let isThere: boolean
    do {
      sent = next.value
      isThere = await hangUp(sent)
    } while (sent !== next.value)
    next.value = ''
    return isThere
  }

  return { wallpaper, theme, next, analyzeChatWallpaper, chooseWallpaper }
}
