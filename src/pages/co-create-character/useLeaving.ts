import type { Ref } from 'vue'
import { onBackPress } from '@/platform/page-hooks'
import { navigateBack, pageStack, reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import type { CharacterWizard } from './wizard'

const paintingQuestion = '立绘仍在生成，稍后再次进入即可查看，确定要返回吗？'
const sendingQuestion = '正在提交，返回后仍会继续，确定要返回吗？'
const question = '返回后将不会保留任何修改，确定要返回吗？'

/** The way out, by the page's own button as by the phone's. It gives up everything but what the service has at hand. */
export function useLeaving(wizard: Ref<CharacterWizard | undefined>) {
  async function askToLeave() {
    const isPainting = Boolean(wizard.value?.plan.painting)
    const isSending = Boolean(wizard.value?.sending.value)
    if (!(await showConfirm(isPainting ? paintingQuestion : isSending ? sendingQuestion : question))) return
    // It may have arrived while its author was asked.
    if (!isPainting && !isSending) wizard.value?.finish()
    await (pageStack.length > 1 ? navigateBack() : reLaunch('/pages/novels/novels'))
  }

  onBackPress(() => {
    void askToLeave()
    return true
  })

  return { askToLeave }
}
