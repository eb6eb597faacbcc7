import type { Ref } from 'vue'
import { useStillWanted } from '@/composables/useStillWanted'
import { onBackPress } from '@/platform/page-hooks'
import { navigateBack, pageStack, reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import type { CharacterWizard } from './wizard'

const paintingQuestion = '立绘仍在生成，稍后再次进入即可查看，确定要返回吗？'
const sendingQuestion = '正在提交，返回后仍会继续，确定要返回吗？'

/**
 * Returns the question that warns the user of unsaved changes. It names the portrait if there is one. Otherwise the user
 * might believe that the character exists already, since the last step says 角色创建完成.
 */
function discardQuestion(wizard?: CharacterWizard) {
  const portrait = wizard?.isNew ? '角色和已生成的立绘' : '已生成的立绘'
  return `返回后将不会保留${wizard?.plan.portrait ? portrait : '任何修改'}，确定要返回吗？`
}

/**
 * Asks before the user leaves the wizard, also with the phone's back button. Unsaved changes are lost, but a portrait
 * that is being generated is kept.
 */
export function useLeaving(wizard: Ref<CharacterWizard | undefined>) {
  const isPageOpen = useStillWanted()
  async function confirmLeaving() {
    const isPainting = Boolean(wizard.value?.plan.painting)
    const isSending = Boolean(wizard.value?.sending.value)
    const question = isPainting
      ? paintingQuestion
      : isSending
        ? sendingQuestion
        : discardQuestion(wizard.value)
    // If the portrait was saved while the user was being asked, the wizard has closed already.
    if (!(await showConfirm(question)) || !isPageOpen()) return
    // Keep the draft if a portrait was being drawn or the character was being saved. The dialog has told the user
    // that this continues after leaving.
    if (!isPainting && !isSending) wizard.value?.discardDraft()
    await (pageStack.length > 1 ? navigateBack() : reLaunch('/pages/novels/novels'))
  }

  onBackPress(() => {
    void confirmLeaving()
    return true
  })

  return { confirmLeaving }
}
