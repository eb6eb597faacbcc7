import { api } from '@/api'
import { isSuccess, replyData, readableReason, replyText } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showConfirm } from '@/shell/dialogs'
import { failureReporter } from '../failure-reporter'
import { useWorld } from '../world'
import { buildWorldContext } from '../world-context'

const price = 20

/** A name for the world by AI, in place of what the author has typed. */
export function useWorldNaming() {
  const { plan, catalogues, era, showPageToast, keep } = useWorld()
  const isWanted = useStillWanted()
  const { running, request } = usePaidRequest(isWanted)

  const tell = failureReporter(isWanted, showPageToast)

  async function generateWorldNameByAi() {
    if (!era.eraComplete.value) return showPageToast('请先完成时代设定')
    const wanted = {
      worldview_id: plan.draftWorldId ?? 0,
      config_snapshot: JSON.stringify(plan.config),
      worldview_context: buildWorldContext(plan.config, catalogues, true),
    }
    try {
      const reply = await request({
        kind: 'world_name',
        subject: wanted.worldview_id,
        confirmPrice: () => showConfirm(`AI起名将扣除您${price}个字，是否确认？`),
        send: (paidRequest) => api.generateWorldName(wanted, paidRequest),
      })
      if (!reply) return
      const { name, word_cost } = replyData(reply)
      const unexplained = '生成失败，请重试'
      if (!isSuccess(reply)) return await tell(replyText(reply, unexplained))
      if (!name) return await tell(unexplained)
      plan.worldName = String(name)
      plan.isNamedByAi = true
      // Its author may have left meanwhile.
      keep()
      showPageToast(`AI已为你生成世界名：${name}（扣除${word_cost || price}字）`, 'success')
    } catch (failure) {
      await tell(readableReason(failure) || '网络错误', '生成失败：')
    }
  }

  return { running, generateWorldNameByAi }
}
