import type { Ref } from 'vue'
import { onBackPress } from '@/platform/page-hooks'
import { navigateBack, pageStack, reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import type { CharacterWizard } from './wizard'

/** The way out, by the page's own button as by the phone's. It gives up everything but a portrait that is being painted. */
export function useLeaving(wizard: Ref<CharacterWizard | undefined>) {
  async function askToLeave() {
    const isPainting = Boolean(wizard.value?.plan.painting)
    const question = isPainting
      ? '立绘仍在生成，稍后再次进入即可查看，确定要返回吗？'
      : '返回后将不会保留任何修改，确定要返回吗？'
    if (!(await showConfirm(question))) return
    // It may have arrived while its author was asked.
    if (!isPainting) wizard.value?.finish()
    await (pageStack.length > 1 ? navigateBack() : reLaunch('/pages/novels/novels'))
  }

  onBackPress(() => {
    void askToLeave()
    return true
  })

  return { askToLeave }
}
