import { reactive, ref } from 'vue'
import { isNotRefused } from '@/api/outcomes'
import type { GuguAward } from '@/api/records/gugu'
import type { ApiError, ApiReply, ToggleReply } from '@/api/records/reply'
import { replyData, readableReason, replyText } from '@/api/replies'
import { toggleOnce } from '@/composables/toggle-once'
import { showAlert } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'

/** How it stands now, and what that has brought. */
type Told = ToggleReply & { gugu?: GuguAward }

interface Toggled<Subject> {
  /** As the question of a login names it. */
  action: string
  /** As its reader sees it. */
  subject: () => Subject
  /** As the service has it now; nothing when it does not say. */
  load: () => Promise<Subject | undefined>
  isOn: (subject: Subject) => boolean
  send: () => Promise<ApiReply<Told>>
  update: (data: Told) => void
  failedText?: string
  /** Why it has failed, if that says anything to a reader. */
  reasonOf?: (failure: ApiError) => string
  showFailure?: (text: string) => unknown
}

const tells = ({ is_liked, is_favorite, is_favorited }: Told) =>
  (is_liked ?? is_favorite ?? is_favorited ?? null) !== null

/** Whether a reader likes or keeps something. Nothing changes before the service has answered. */
export function useToggle<Subject extends Told>({
  action,
  subject,
  load,
  isOn,
  send,
  update,
  failedText = '操作失败',
  reasonOf = readableReason,
  showFailure = showAlert,
}: Toggled<Subject>) {
  const sending = ref(false)
  const once = toggleOnce()

  async function change() {
    let found: Subject | undefined
    async function loadIsOn() {
      found = await load()
      if (!found) throw new Error()
      return isOn(found)
    }
    function sendAnew() {
      found = undefined
      return send()
    }
    const reply = await once({ id: action, isOn: isOn(subject()), send: sendAnew, loadIsOn })
    if (!isNotRefused(reply)) return void showFailure(replyText(reply, failedText))
    const told = replyData(reply)
    // It may say no more than yes.
    const now = tells(told) ? told : (found ?? (await load()))
    if (now) update(now)
  }

  async function toggle() {
    if (!hasLoginToken()) return void confirmLogin(action, { returns: true })
    sending.value = true
    try {
      await change()
    } catch (failure) {
      // Without a login the login page says why.
      if (hasLoginToken()) void showFailure(reasonOf(failure as ApiError) || failedText)
    } finally {
      sending.value = false
    }
  }

  return reactive({ sending, toggle })
}
