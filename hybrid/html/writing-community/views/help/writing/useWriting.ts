import { ref, shallowRef, type Ref } from 'vue'
import { requireLogin } from '../../../session'
import { canAnswerHelp, type HelpReply, type HelpRequest } from '../help-request'

/** What somebody writes about a request: without a reply it is about the request itself. */
export interface Writing {
  action: 'reply' | 'report' | 'challenge'
  reply?: HelpReply
}

/** One thing is written at a time. */
export function useWriting(
  post: Readonly<Ref<HelpRequest | undefined>>,
  working: Readonly<Ref<boolean>>,
  tell: (text: string) => void,
) {
  const isWriting = ref(false)
  /** Stays while its sheet goes down. */
  const writing = shallowRef<Writing>({ action: 'reply' })

  function write(what: Writing) {
    if (working.value || !requireLogin(tell)) return
    tell('')
    writing.value = what
    isWriting.value = true
  }

  return {
    isWriting,
    writing,
    openHelpReply(reply?: HelpReply) {
      if (reply || (post.value && canAnswerHelp(post.value))) write({ action: 'reply', reply })
    },
    openHelpReport: (reply?: HelpReply) => write({ action: 'report', reply }),
    openHelpChallenge: () => write({ action: 'challenge' }),
    closeHelpDialog: () => void (isWriting.value = false),
  }
}
