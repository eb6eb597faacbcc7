import { ref, shallowRef, type Ref } from 'vue'
import { requireLogin } from '../../../session'
import { canAnswerHelp, type HelpReply, type HelpPostDetail } from '../help-request'

/** What the user writes: an answer, a report or an objection. Without `reply` it is about the request itself. */
export interface Writing {
  action: 'reply' | 'report' | 'challenge'
  reply?: HelpReply
}

/** Opens and closes the sheet in which the user answers or reports a request for help, or objects to its result. */
export function useWriting(
  post: Readonly<Ref<HelpPostDetail | undefined>>,
  working: Readonly<Ref<boolean>>,
  showMessage: (text: string) => void,
) {
  const isWriting = ref(false)
  /** Stays set after the sheet was closed, because the sheet still shows it while it slides out. */
  const writing = shallowRef<Writing>({ action: 'reply' })

  function openSheet(newWriting: Writing) {
    if (working.value || !requireLogin(showMessage)) return
    showMessage('')
    writing.value = newWriting
    isWriting.value = true
  }

  return {
    isWriting,
    writing,
    openHelpReply(reply?: HelpReply) {
      if (reply || (post.value && canAnswerHelp(post.value))) openSheet({ action: 'reply', reply })
    },
    openHelpReport: (reply?: HelpReply) => openSheet({ action: 'report', reply }),
    openHelpChallenge: () => openSheet({ action: 'challenge' }),
    closeHelpDialog: () => void (isWriting.value = false),
  }
}
