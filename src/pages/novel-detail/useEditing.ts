import { ref } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { hasLoginToken } from '@/shell/login-gates'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import { showPageAlert } from './page-dialogs'

/** Saves what the user has edited in a sheet, reports the result, and reloads the data. */
export function useEditing(reload: (showsFailure: boolean) => unknown) {
  const isEditorOpen = ref(false)
  const saving = ref(false)

  /** Resolves with true if the service has saved the change. */
  async function saveAndReport(
    call: () => Promise<ApiReply>,
    checkDone?: OutcomeOptions['checkDone'],
  ): Promise<boolean> {
    if (saving.value) return false
    saving.value = true
    const texts = { refusalText: '保存失败', noReplyText: '保存失败，请稍后重试' }
    const isSaved = Boolean(await reportOutcome(call(), { ...texts, checkDone, showMessage: showPageAlert }))
    saving.value = false
    if (isSaved) void showPageAlert('保存成功')
    // Reload even after a failure: if the reply was lost, the change may be saved. The user has already seen a
    // message about the save, so a failed reload shows no second one.
    if (hasLoginToken()) void reload(false)
    return isSaved
  }

  return { isEditorOpen, saving, saveAndReport }
}
