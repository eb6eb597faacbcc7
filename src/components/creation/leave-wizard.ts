import type { Ref } from 'vue'
import { showConfirm } from '@/shell/dialogs'

/** Whoever closes a wizard for good learns first what goes with it: hours of typing, and texts that were paid for. */
export const confirmGiveUp = async (unsaved: Readonly<Ref<unknown>>) =>
  !unsaved.value ||
  (await showConfirm('关闭后，已填写的内容不会保留，确定关闭吗？', {
    confirmText: '关闭',
    cancelText: '继续创作',
  }))

interface Wizard {
  unsaved: Readonly<Ref<unknown>>
  close: () => void
  giveUp: () => void
}

/** What closing a wizard means: a slip beside it keeps it for the next opening. */
export async function leaveWizard(by: 'button' | 'outside', { unsaved, close, giveUp }: Wizard) {
  if (by === 'outside') close()
  else if (await confirmGiveUp(unsaved)) giveUp()
}
