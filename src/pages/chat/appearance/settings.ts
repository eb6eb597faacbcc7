import type { ChatUiSettings } from '@/api/records/chat'
import { numberOr } from '@/api/replies'

export const defaultSettings: Readonly<ChatUiSettings> = {
  font_scale: 1,
  wallpaper_blur: 0,
  wallpaper_brightness: 1,
  bubble_color: '',
  bubble_blur: 0,
  bubble_brightness: 1,
  font_color: '',
  bubble_color_user: '',
  bubble_blur_user: 0,
  bubble_brightness_user: 1,
  font_color_user: '',
  bubble_color_char: '',
  bubble_blur_char: 0,
  bubble_brightness_char: 1,
  font_color_char: '',
  dialogue_action: 1,
}

/**
 * Returns the settings to use after the wallpaper has changed. The user has chosen colours, blur and brightness for
 * the old wallpaper, so these go back to their defaults. The other two settings stay.
 */
export const settingsForNewWallpaper = ({ font_scale, dialogue_action }: ChatUiSettings): ChatUiSettings => ({
  ...defaultSettings,
  font_scale,
  dialogue_action,
})

type Fields = Record<string, unknown>

/**
 * Some settings exist for the user's messages (`bubble_color_user`), for those of the character (`bubble_color_char`)
 * and for both (`bubble_color`). If one of the first two is missing, the one for both is used.
 */
export function readSettings(stored: Fields): ChatUiSettings {
  const entries = Object.entries(defaultSettings).map(([name, fallback]) => {
    const value = stored[name] ?? stored[name.replace(/_(user|char)$/, '')]
    return [name, typeof fallback === 'number' ? numberOr(value, fallback) : String(value ?? '')]
  })
  const settings: ChatUiSettings = Object.fromEntries(entries)
  return { ...settings, dialogue_action: settings.dialogue_action === 0 ? 0 : 1 }
}

/**
 * Reads the settings from a chat session. Their names begin with `ui_` there, and an empty value counts as missing.
 */
export function readSessionSettings(session: Fields): ChatUiSettings {
  const uiFields = Object.entries(session).filter(([name, value]) => name.startsWith('ui_') && value !== '')
  return readSettings(Object.fromEntries(uiFields.map(([name, value]) => [name.slice(3), value])))
}
