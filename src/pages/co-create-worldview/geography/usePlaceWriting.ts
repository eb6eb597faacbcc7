import { ref } from 'vue'
import { api } from '@/api'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { failureReporter } from '../failure-reporter'
import { useWorldWizard } from '../world'
import { buildWorldContext } from '../world-context'
import { namingTexts, type NamingOptions, type PlaceText } from './place-text'

const prices = { name: 10, desc: 50 }

/** Lets AI write the name or description of a place into the open naming dialog. */
export function usePlaceWriting() {
  const { plan, catalogues, showPageToast } = useWorldWizard()
  const isWanted = useStillWanted()
  const { running, sendPaid } = usePaidRequest(isWanted)
  const runningField = ref<keyof PlaceText>()
  /** The fields that AI has written. The dialog has to label them as generated. */
  const isAiWritten = ref({ name: false, desc: false })

  const reportFailure = failureReporter(isWanted, showPageToast)

  async function generateText(
    field: keyof PlaceText,
    { kind: placeKind, promptFields }: NamingOptions,
    draft: PlaceText,
  ) {
    if (promptFields.element_type === '') return showPageToast('无法识别元素类型')
    const question = `${namingTexts[placeKind].aiActions[field]}将扣除您${prices[field]}个字，是否确认？`
    const replacesDescription = field === 'desc' && draft.desc.trim()
    const body = {
      worldview_id: plan.draftWorldId ?? 0,
      generate_type: field,
      worldview_context: buildWorldContext(plan.config, catalogues, false),
      ...promptFields,
    }
    try {
      const reply = await sendPaid({
        kind: `place_${field}`,
        subject: [body.worldview_id, ...Object.values(promptFields)].join(),
        confirmPrice: () => showConfirm(question + (replacesDescription ? '\n已填写的介绍会被替换。' : '')),
        send(paidRequest) {
          runningField.value = field
          return api.generateContinentName(body, paidRequest)
        },
      })
      if (!reply) return
      if (!isSuccess(reply)) return await reportFailure(replyText(reply, '生成失败，请重试'))
      const text = replyData(reply)[field]
      if (typeof text !== 'string' || !text) return
      draft[field] = text
      isAiWritten.value[field] = true
    } catch (failure) {
      await reportFailure(readableReason(failure) || '网络错误', '生成失败：')
    }
  }

  return { running, runningField, isAiWritten, generateText }
}
