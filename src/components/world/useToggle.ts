import { reactive, ref } from 'vue'
import { isNotRefused } from '@/api/outcomes'
import type { GuguAward } from '@/api/records/gugu'
import type { ApiError, ApiReply, ToggleReply } from '@/api/records/reply'
import { replyData, readableReason, replyText } from '@/api/replies'
import { createToggleSender } from '@/composables/toggle-once'
import { showAlert } from '@/shell/dialogs'
import { confirmLogin, hasLoginToken } from '@/shell/login-gates'

/** The reply to a like or favourite: the new state, and the points (咕咕值) that the reader has earned by this tap. */
type ToggleData = ToggleReply & { gugu?: GuguAward }

interface ToggleOptions<Subject> {
  /** The name of the action in the question that asks guests to log in, such as 点赞. */
  action: string
  /** The world, story or character as the page shows it. */
  subject: () => Subject
  /** Loads the world, story or character from the service. Resolves with undefined if that fails. */
  load: () => Promise<Subject | undefined>
  isOn: (subject: Subject) => boolean
  send: () => Promise<ApiReply<ToggleData>>
  update: (data: ToggleData) => void
  failedText?: string
  /** Returns the reason for an error. If it is empty, `failedText` is shown. */
  reasonOf?: (failure: ApiError) => string
  showFailure?: (text: string) => unknown
}

const hasState = ({ is_liked, is_favorite, is_favorited }: ToggleData) =>
  (is_liked ?? is_favorite ?? is_favorited ?? null) !== null

/** The logic of a like or favourite button. The page changes only once the service has confirmed the new state. */
export function useToggle<Subject extends ToggleData>({
  action,
  subject,
  load,
  isOn,
  send,
  update,
  failedText = '操作失败',
  reasonOf = readableReason,
  showFailure = showAlert,
}: ToggleOptions<Subject>) {
  const sending = ref(false)
  const sendToggle = createToggleSender()

  async function switchState() {
    let loadedSubject: Subject | undefined
    async function checkIsOn() {
      loadedSubject = await load()
      if (!loadedSubject) throw new Error()
      return isOn(loadedSubject)
    }
    function sendRequest() {
      loadedSubject = undefined
      return send()
    }
    const reply = await sendToggle({ id: action, isOn: isOn(subject()), send: sendRequest, checkIsOn })
    if (!isNotRefused(reply)) return void showFailure(replyText(reply, failedText))
    const data = replyData(reply)
    // Some replies only confirm the like or favourite, and do not contain the new state. In that case the new state
    // is loaded.
    const newState = hasState(data) ? data : (loadedSubject ?? (await load()))
    if (newState) update(newState)
  }

  async function toggle() {
    if (!hasLoginToken()) return void confirmLogin(action, { returnsToPage: true })
    sending.value = true
    try {
      await switchState()
    } catch (failure) {
      // The user needs no message if the login has expired: the login page has opened and says so.
      if (hasLoginToken()) void showFailure(reasonOf(failure as ApiError) || failedText)
    } finally {
      sending.value = false
    }
  }

  return reactive({ sending, toggle })
}
