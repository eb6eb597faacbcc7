import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import type { Session } from '../session/useSession'
import { findTheme } from './find-theme'
import { defaultTheme } from './theme'
import type { Settings } from './useSettings'

/** The image behind the chat, and the colours that go with it. */
export function useWallpaper({ chatSession, character }: Session, settings: Settings) {
  const wallpaper = computed(
    () =>
      chatSession.value.wallpaper_url ||
      character.value.portrait_url ||
      character.value.portrait_thumb_url ||
      '',
  )
  const theme = shallowRef(defaultTheme)
  const ifNewest = useNewestRequest()
  const unsavedWallpaperUrl = ref('')

  async function analyzeChatWallpaper() {
    theme.value = (await ifNewest(findTheme(wallpaper.value))) ?? theme.value
  }

  async function saveWallpaper(wallpaper_url: string) {
    const request = api.updateChatWallpaper({ session_id: chatSession.value.id, wallpaper_url })
    const options = { refusalText: '设置失败', noReplyText: '设置失败，请重试', showMessage: showAlert }
    if (!(await reportOutcome(request, options))) return false
    chatSession.value = { ...chatSession.value, wallpaper_url }
    settings.resetForWallpaper()
    await analyzeChatWallpaper()
    return true
  }

  /**
   * Resolves with true once the wallpaper is saved. If an earlier call is still saving another wallpaper, this call
   * resolves with false at once, and the earlier call saves this wallpaper next.
   */
  async function chooseWallpaper(address: string) {
    const isSaving = unsavedWallpaperUrl.value !== ''
    unsavedWallpaperUrl.value = address
    if (isSaving) return false
    // Waits until changed settings are saved. They belong to the previous wallpaper, and must not be applied to the new
    // one.
    await settings.whenSaved()
    let sentWallpaper: string
    let isSaved: boolean
    do {
      sentWallpaper = unsavedWallpaperUrl.value
      isSaved = await saveWallpaper(sentWallpaper)
    } while (sentWallpaper !== unsavedWallpaperUrl.value)
    unsavedWallpaperUrl.value = ''
    return isSaved
  }

  return { wallpaper, theme, unsavedWallpaperUrl, analyzeChatWallpaper, chooseWallpaper }
}
