import { ref, type Ref } from 'vue'
import { api } from '@/api'
import { incompleteText } from '@/api/failure-keywords'
import type { StillWanted } from '@/api/quote'
import { isSuccess } from '@/api/replies'
import { sensitiveTextCheck, runChecks } from '@/components/creation/checks'
import {
  emptyTemplateChoice,
  type CreationForm,
  type TemplateChoice,
} from '@/components/creation/creation-form'
import type { CreationStep } from '@/components/creation/flow'
import { mergeTemplatePiece } from '@/components/creation/template-choice'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { passesAudit } from './audit'
import type { TellFailure } from './wizard-failure'

interface Wizard {
  step: Ref<CreationStep>
  isWanted: StillWanted
  tellFailure: TellFailure
  /** The author chose the template in a wizard that the device has kept. */
  wasPicked?: boolean
}

/** The template of a new short story: found by the service for the idea, or chosen by the author. */
export function useStoryTemplate(form: CreationForm, { step, isWanted, tellFailure, wasPicked }: Wizard) {
  const picksTemplate = ref(wasPicked ?? false)
  const { running, confirmAndRun } = usePaidRequest(isWanted)

  async function requestTemplate(paidRequest: PaidRequest) {
    const send = () => {
      paidRequest.markSent()
      return api.generateShortStoryTemplate({ idea: form.idea, gender: form.gender })
    }
    const reply = await sendConfirmedRequest(paidRequest, { send })
    if (!isSuccess(reply)) throw reply
    const choice = mergeTemplatePiece(emptyTemplateChoice(), { template: reply.data })
    if (!choice.template) throw incompleteText
    Object.assign(form, choice)
  }

  function findTemplate() {
    if (!runChecks([[!form.idea.trim(), '请先填写创作思路']])) return
    const paidRequest = createPaidRequest({ kind: 'template', subject: form.key, isWanted })
    void confirmAndRun(
      {
        title: '提示',
        text: '创建小说将消耗500字符，用于AI智能生成模板设定，确定继续吗？',
        confirmText: '确定',
        paidRequest,
      },
      async () => {
        const asked = step.value
        step.value = 'template'
        await requestTemplate(paidRequest).catch((failure) => {
          step.value = asked
          void tellFailure(failure)
        })
      },
    )
  }

  async function confirmIdea() {
    const { idea } = form
    const isFine = runChecks([
      [idea.length < 3, '请输入至少3个字符的创作思路'],
      sensitiveTextCheck('创作思路', idea),
    ])
    if (!isFine || !(await passesAudit([idea])) || !isWanted()) return
    picksTemplate.value = false
    findTemplate()
  }

  function fillInTemplate() {
    picksTemplate.value = true
    step.value = 'template'
  }

  /** What the service writes keeps the category that it chose itself. */
  function takeTemplate(choice: TemplateChoice | null) {
    if (choice) Object.assign(form, choice, { category: form.category })
  }

  return {
    picksTemplate,
    choosingTemplate: running,
    findTemplate,
    confirmIdea,
    fillInTemplate,
    takeTemplate,
  }
}
