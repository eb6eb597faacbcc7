import { promiseTimeout } from '@vueuse/core'
import type { IsWanted } from '@/api/quote'
import { createPaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { checkOrToast } from './checks'
import type { CreationForm } from './creation-form'
import { generateTemplate, generateTitle } from './generations'

interface TemplateAndTitleOptions {
  isWanted: IsWanted
  onError: (error: unknown) => unknown
  /** Titles of the dialogs in which the user agrees to the price. */
  dialogTitles: { template: string; workTitle: string }
  confirmText?: string
}

const stepTransitionMs = 300

/**
 * Lets AI write the title of a new work, and its template: a form with details of the story, which AI selects and
 * fills in. Both cost credits, so the user is asked first.
 */
export function useTemplateAndTitle(
  form: CreationForm,
  { isWanted, onError, dialogTitles, confirmText }: TemplateAndTitleOptions,
) {
  const templateRun = usePaidRequest(isWanted)
  const titleRun = usePaidRequest(isWanted)
  const newPaidRequest = (kind: string) => createPaidRequest({ kind, subject: form.key, isWanted })

  function confirmAndGenerateTemplate(title: string, priceText: string, openTemplateStep: () => void) {
    if (!checkOrToast([[!form.idea.trim(), '请先填写创作思路']])) return
    const text = (form.template ? '新模板会替换当前模板和已填写的内容。' : '') + priceText
    const paidRequest = newPaidRequest('template')
    void templateRun.confirmAndRun({ title, text, confirmText, paidRequest }, async () => {
      openTemplateStep()
      await promiseTimeout(stepTransitionMs)
      if (isWanted()) await generateTemplate(form, paidRequest).catch(onError)
    })
  }

  function generateWorkTitle(onDone: () => unknown) {
    const isReady = checkOrToast([
      [!form.idea, '请先填写创作思路'],
      [!form.template_id, '请先选择模板'],
    ])
    const paidRequest = newPaidRequest('title')
    const text = '生成小说名称将消耗20字包，确定继续吗？'
    const question = { title: dialogTitles.workTitle, text, confirmText, paidRequest }
    if (isReady)
      void titleRun.confirmAndRun(question, () => generateTitle(form, paidRequest).then(onDone, onError))
  }

  return {
    generatingTemplate: templateRun.running,
    generatingTitle: titleRun.running,
    generateTemplate: (openTemplateStep: () => void) =>
      confirmAndGenerateTemplate(
        dialogTitles.template,
        '创建小说将消耗500字符，用于AI智能生成模板设定，确定继续吗？',
        openTemplateStep,
      ),
    regenerateTemplate: () =>
      confirmAndGenerateTemplate(
        '确认重新生成',
        '重新生成将再次消耗500字符，用于AI重新生成模板设定，确定继续吗？',
        () => {},
      ),
    generateWorkTitle,
  }
}
