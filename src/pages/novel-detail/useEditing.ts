import { ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import { showPageAlert } from './page-dialogs'

/** A sheet in which a part of the novel is edited. */
export function useEditing(reload: (tells: boolean) => unknown) {
  const editing = ref(false)
  const saving = ref(false)

  /** True once the service has taken the change. */
  async function send(
    call: () => Promise<ApiReply>,
    checkDone?: OutcomeOptions['checkDone'],
  ): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    const words = { refusalText: '保存失败', noReplyText: '保存失败，请稍后重试' }
    const isTaken = Boolean(await reportOutcome(call(), { ...words, checkDone, showMessage: showPageAlert }))
    saving.value = false
    if (isTaken) void showPageAlert('保存成功')
    // Without an answer nobody knows what is stored. How the save went has been told: no second message.
    if (hasLoginToken()) void reload(false)
    return isTaken
  }

  return { editing, saving, send }
}
