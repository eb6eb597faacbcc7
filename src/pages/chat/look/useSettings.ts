import { readonly, ref } from 'vue'
import { api } from '@/api'
import { hasAgreed, hasTold, outcomeOf, whyRefused } from '@/api/answers'
import type { ChatUiSettings } from '@/api/records/chat'
import { dataOf, findRecord } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import type { Session } from '../session/useSession'
import { defaultSettings, readSessionSettings, readSettings, withNewWallpaper } from './settings'

/** How a chat looks. Every change is seen at once; saved is always the newest state, one request at a time. */
export function useSettings({ session }: Session) {
  const settings = ref<ChatUiSettings>({ ...defaultSettings })
  /** Counts the changes: a reply to what stood before one of them knows nothing of it. */
  let state = 0
  let saving: Promise<void> | undefined

  function change(fields: Partial<ChatUiSettings>) {
    state++
    settings.value = { ...settings.value, ...fields }
  }

  async function loadChatUi() {
    if (saving) return
    const asked = state
    const reply = await api.getChatSessionUi({ session_id: session.value.id }).catch(() => null)
    if (asked !== state) return
    const data = hasTold(reply) ? dataOf(reply) : { ui: undefined, session: session.value }
    const ui = findRecord(data.ui)
    settings.value = ui ? readSettings(ui) : readSessionSettings(findRecord(data.session) ?? data)
  }

  async function save() {
    let sent: number
    let isSaved: boolean
    let reason: string
    do {
      sent = state
      const request = { session_id: session.value.id, ui: { ...settings.value } }
      const reply = await outcomeOf(api.updateChatSessionUi(request))
      isSaved = hasAgreed(reply)
      reason = whyRefused(reply, '保存失败，请重试')
      const ui = findRecord(dataOf(reply).ui)
      if (isSaved && ui && sent === state) settings.value = readSettings({ ...settings.value, ...ui })
    } while (sent !== state)
    // That a login has ended is said by the login page.
    if (isSaved || hasLoginToken()) showToast(isSaved ? '设置已保存' : reason)
  }

  async function saveChatUi(fields: Partial<ChatUiSettings>) {
    change(fields)
    saving ??= save().finally(() => (saving = undefined))
    await saving
  }

  return {
    settings: readonly(settings),
    change,
    loadChatUi,
    saveChatUi,
    /** Resolves once nothing is on its way. */
    saved: async () => saving,
    resetForWallpaper: () => change(withNewWallpaper(settings.value)),
  }
}

export type Settings = ReturnType<typeof useSettings>
