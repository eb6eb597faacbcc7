import type { Ref } from 'vue'
import { showConfirm } from '@/shell/dialogs'

/**
 * Asks the user before the close button of a wizard or sheet discards its draft, which may contain hours of typing and
 * texts that were paid for. Resolves with true at once if there is nothing to lose.
 */
export const confirmGiveUp = async (unsavedDraft: Readonly<Ref<unknown>>) =>
  !unsavedDraft.value ||
  (await showConfirm('关闭后，已填写的内容不会保留，确定关闭吗？', {
    confirmText: '关闭',
    cancelText: '继续创作',
  }))

interface Wizard {
  unsavedDraft: Readonly<Ref<unknown>>
  close: () => void
  giveUp: () => void
}

/**
 * Closes a wizard. A tap outside keeps the draft for the next opening; the close button discards it, if the user
 * agrees.
 */
export async function leaveWizard(by: 'button' | 'outside', { unsavedDraft, close, giveUp }: Wizard) {
  if (by === 'outside') close()
  else if (await confirmGiveUp(unsavedDraft)) giveUp()
}
