import type { ChatUiSettings } from '@/api/records/chat'
import { givenNumber } from '@/api/replies'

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

/** What suited a wallpaper may hide the next one; these two have nothing to do with it. */
export const withNewWallpaper = ({ font_scale, dialogue_action }: ChatUiSettings): ChatUiSettings => ({
  ...defaultSettings,
  font_scale,
  dialogue_action,
})

type Fields = Record<string, unknown>

/** The settings as they are stored. A side without a value of its own has that of both. */
export function readSettings(stored: Fields): ChatUiSettings {
  const read = Object.entries(defaultSettings).map(([name, fallback]) => {
    const value = stored[name] ?? stored[name.replace(/_(user|char)$/, '')]
    return [name, typeof fallback === 'number' ? givenNumber(value, fallback) : String(value ?? '')]
  })
  const settings: ChatUiSettings = Object.fromEntries(read)
  return { ...settings, dialogue_action: settings.dialogue_action === 0 ? 0 : 1 }
}

/** As the record of a chat names them. There an empty value is none. */
export function readSessionSettings(session: Fields): ChatUiSettings {
  const own = Object.entries(session).filter(([name, value]) => name.startsWith('ui_') && value !== '')
  return readSettings(Object.fromEntries(own.map(([name, value]) => [name.slice(3), value])))
}
