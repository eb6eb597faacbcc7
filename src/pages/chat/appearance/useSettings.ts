import { readonly, ref } from 'vue'
import { api } from '@/api'
import { isNotRefused, hasRequestedData, outcomeOf, refusalReason } from '@/api/outcomes'
import type { ChatUiSettings } from '@/api/records/chat'
import { replyData, parseRecord } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { Session } from '../session/useSession'
import { defaultSettings, readSessionSettings, readSettings, settingsForNewWallpaper } from './settings'

/**
 * The settings of the chat. A change is visible at once. If the user changes more while a save is running, these
 * changes are saved together afterwards.
 */
export function useSettings({ chatSession }: Session) {
  const settings = ref<ChatUiSettings>({ ...defaultSettings })
  /** A reply is outdated if this number has changed since its request was sent. */
  let changeCount = 0
  let saving: Promise<void> | undefined

  function changeSettings(fields: Partial<ChatUiSettings>) {
    changeCount++
    settings.value = { ...settings.value, ...fields }
  }

  async function loadChatUi() {
    if (saving) return
    const countBefore = changeCount
    const reply = await api.getChatSessionUi({ session_id: chatSession.value.id }).catch(() => null)
    if (countBefore !== changeCount) return
    const data = hasRequestedData(reply) ? replyData(reply) : { ui: undefined, session: chatSession.value }
    const ui = parseRecord(data.ui)
    settings.value = ui ? readSettings(ui) : readSessionSettings(parseRecord(data.session) ?? data)
  }

  async function save() {
    let countBefore: number
    let isSaved: boolean
    let reason: string
    do {
      countBefore = changeCount
      const request = { session_id: chatSession.value.id, ui: { ...settings.value } }
      const reply = await outcomeOf(api.updateChatSessionUi(request))
      isSaved = isNotRefused(reply)
      reason = refusalReason(reply, '保存失败，请重试')
      const ui = parseRecord(replyData(reply).ui)
      if (isSaved && ui && countBefore === changeCount)
        settings.value = readSettings({ ...settings.value, ...ui })
    } while (countBefore !== changeCount)
    // The user needs no message if the login has expired: the login page has opened and says so.
    if (isSaved || hasLoginToken()) showToast(isSaved ? '设置已保存' : reason)
  }

  async function saveChatUi(fields: Partial<ChatUiSettings>) {
    changeSettings(fields)
    saving ??= save().finally(() => (saving = undefined))
    await saving
  }

  return {
    settings: readonly(settings),
    /** Changes the settings on the screen without saving them, for example while a slider is dragged. */
    changeSettings,
    loadChatUi,
    saveChatUi,
    whenSaved: async () => saving,
    resetForWallpaper: () => changeSettings(settingsForNewWallpaper(settings.value)),
  }
}

export type Settings = ReturnType<typeof useSettings>
