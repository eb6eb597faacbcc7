import { api } from '@/api'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { failureReporter } from '../failure-reporter'
import { useWorldWizard } from '../world'
import { buildWorldContext } from '../world-context'

const price = 20

/** Lets AI name the world. The new name replaces the one that the user has typed. */
export function useWorldNaming() {
  const { plan, catalogues, era, showPageToast, storePlan } = useWorldWizard()
  const isWanted = useStillWanted()
  const { running: generatingName, sendPaid } = usePaidRequest(isWanted)

  const reportFailure = failureReporter(isWanted, showPageToast)

  async function generateWorldNameByAi() {
    if (!era.eraComplete.value) return showPageToast('请先完成时代设定')
    const body = {
      worldview_id: plan.draftWorldId ?? 0,
      config_snapshot: JSON.stringify(plan.config),
      worldview_context: buildWorldContext(plan.config, catalogues, true),
    }
    try {
      const reply = await sendPaid({
        kind: 'world_name',
        subject: body.worldview_id,
        confirmPrice: () => showConfirm(`AI起名将扣除您${price}个字，是否确认？`),
        send: (paidRequest) => api.generateWorldName(body, paidRequest),
      })
      if (!reply) return
      const { name, word_cost } = replyData(reply)
      const fallbackText = '生成失败，请重试'
      if (!isSuccess(reply)) return await reportFailure(replyText(reply, fallbackText))
      if (!name) return await reportFailure(fallbackText)
      plan.worldName = String(name)
      plan.isNamedByAi = true
      // The page only stores changes of the plan while it is open. The user may have left it, so store the plan here.
      storePlan()
      showPageToast(`AI已为你生成世界名：${name}（扣除${word_cost || price}字）`, 'success')
    } catch (failure) {
      await reportFailure(readableReason(failure) || '网络错误', '生成失败：')
    }
  }

  return { generatingName, generateWorldNameByAi }
}
