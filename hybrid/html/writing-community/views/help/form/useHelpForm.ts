import { ref, shallowRef, type Ref } from 'vue'
import { requireLogin } from '../../../session'
import { canAnswerHelp, type HelpReply, type HelpPostDetail } from '../help-request'

/**
 * What the user writes: an answer or a comment on one, a report, or an objection to the choice of the best answer.
 * The text is about `target`, or about the whole request for help if `target` is missing.
 */
export interface HelpForm {
  action: 'reply' | 'report' | 'challenge'
  target?: HelpReply
}

/**
 * Opens and closes the sheet in which the user answers or reports a request for help, or objects to the choice of the
 * best answer.
 */
export function useHelpForm(
  post: Readonly<Ref<HelpPostDetail | undefined>>,
  isPostBusy: Readonly<Ref<boolean>>,
  showMessage: (text: string) => void,
) {
  const isFormOpen = ref(false)
  /** The form stays set after the sheet was closed, because the sheet still shows the form while sliding out. */
  const helpForm = shallowRef<HelpForm>({ action: 'reply' })

  function openForm(newForm: HelpForm) {
    if (isPostBusy.value || !requireLogin(showMessage)) return
    showMessage('')
    helpForm.value = newForm
    isFormOpen.value = true
  }

  return {
    isFormOpen,
    helpForm,
    openHelpReply(target?: HelpReply) {
      if (target || (post.value && canAnswerHelp(post.value))) openForm({ action: 'reply', target })
    },
    openHelpReport: (target?: HelpReply) => openForm({ action: 'report', target }),
    openHelpChallenge: () => openForm({ action: 'challenge' }),
    closeHelpDialog: () => void (isFormOpen.value = false),
  }
}
