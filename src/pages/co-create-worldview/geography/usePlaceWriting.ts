import { ref } from 'vue'
import { api } from '@/api'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { failureReporter } from '../failure-reporter'
import { useWorld } from '../world'
import { buildWorldContext } from '../world-context'
import { placeKinds, type PlaceNaming, type PlaceText } from './place-text'

const prices = { name: 10, desc: 50 }

/** Names and introductions by AI, written into what the author is typing. */
export function usePlaceWriting() {
  const { plan, catalogues, showPageToast } = useWorld()
  const isWanted = useStillWanted()
  const { running, request } = usePaidRequest(isWanted)
  const writing = ref<keyof PlaceText>()
  /** Which texts are not the author's own. */
  const written = ref({ name: false, desc: false })

  const tell = failureReporter(isWanted, showPageToast)

  async function askForText(kind: keyof PlaceText, { kind: place, subject }: PlaceNaming, draft: PlaceText) {
    if (subject.element_type === '') return showPageToast('无法识别元素类型')
    const question = `${placeKinds[place].questions[kind]}将扣除您${prices[kind]}个字，是否确认？`
    const isReplaced = kind === 'desc' && draft.desc.trim()
    const wanted = {
      worldview_id: plan.draftWorldId ?? 0,
      generate_type: kind,
      worldview_context: buildWorldContext(plan.config, catalogues, false),
      ...subject,
    }
    try {
      const reply = await request({
        kind: `place_${kind}`,
        subject: [wanted.worldview_id, ...Object.values(subject)].join(),
        confirmPrice: () => showConfirm(question + (isReplaced ? '\n已填写的介绍会被替换。' : '')),
        send(paidRequest) {
          writing.value = kind
          return api.generateContinentName(wanted, paidRequest)
        },
      })
      if (!reply) return
      if (!isSuccess(reply)) return await tell(replyText(reply, '生成失败，请重试'))
      const text = replyData(reply)[kind]
      if (typeof text !== 'string' || !text) return
      draft[kind] = text
      written.value[kind] = true
    } catch (failure) {
      await tell(readableReason(failure) || '网络错误', '生成失败：')
    }
  }

  return { running, writing, written, askForText }
}
