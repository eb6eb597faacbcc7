import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { reviewRefusalKeywords } from '@/api/failure-keywords'
import type { PlotLineKind, PlotLine, PlotLineRecommendation } from '@/api/records/plot-line'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, parseList, replyText } from '@/api/replies'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { offerPurchase } from '@/shell/purchase-prompts'
import { readableMessage } from '../../failed-generation'
import { askNoticeConfirm, showPageAlert } from '../../page-dialogs'
import { allKinds, lineKindInfo } from '../../plot-lines/line-kinds'
import { useWorkspace } from '../../workspace'

const priceQuestion =
  '使用AI推荐线路选择将消耗 500 字。AI将分析前文内容和所有线路，为您推荐最适合本章推进的线路。\n\n是否继续？'

const purchaseTexts = {
  credits: { title: '字数不足', confirmText: '去购买' },
  membership: { title: '权限不足' },
}

const kindOf = (type: string): PlotLineKind | undefined =>
  allKinds.find((kind) => [kind, lineKindInfo[kind].label, `${lineKindInfo[kind].label}剧情`].includes(type))

export interface RecommendationState {
  running: boolean
  options: PlotLineRecommendation[]
}

/** Lets the AI recommend a plot line for the next chapter. This costs credits. */
export function useRecommendation(
  recommendation: RecommendationState,
  chooseLine: (kind: PlotLineKind, line: PlotLine) => void,
) {
  const { novelId, chapters, loadNovelDetail, plotLines } = useWorkspace()
  const isWanted = useStillWanted()
  const { sendPaid } = usePaidRequest(isWanted)
  const isSheetOpen = ref(false)
  const chosenIndex = ref<number>()

  async function recommendLines() {
    if (recommendation.options.length) return void (isSheetOpen.value = true)
    if (recommendation.running) return
    // The AI needs the number of the next chapter. If the chapters are not loaded, that number would be 1, and the
    // user would pay for useless advice.
    if (!chapters.loaded.value) await loadNovelDetail()
    if (!chapters.loaded.value) return
    const current_chapter_number = chapters.all.value.length + 1
    const sentRequest = sendPaid({
      kind: 'thread',
      subject: novelId,
      confirmPrice: () => askNoticeConfirm('AI智能推荐线路', priceQuestion, '确定消耗 500 字'),
      send(paidRequest) {
        recommendation.running = isSheetOpen.value = true
        chosenIndex.value = undefined
        paidRequest.markSent()
        return api.recommendTimeline({ novel_id: novelId, current_chapter_number })
      },
    })
    const reply = await outcomeOf(sentRequest)
    if (!reply) return
    recommendation.running = false
    if (!isSuccess(reply)) return reportFailure(reply)
    const { recommendations, ...singleOption } = replyData(reply)
    recommendation.options =
      parseList(recommendations) ?? (singleOption.recommended_line ? [singleOption] : [])
    if (recommendation.options.length) return
    isSheetOpen.value = false
    void showPageAlert('AI返回数据不完整')
  }

  function reportFailure(reply: ApiReply) {
    isSheetOpen.value = false
    const code = Number(reply.code)
    const fallback = code === 403 ? '该功能需要开通会员才能使用' : 'AI推荐失败'
    const message = readableMessage(replyText(reply, ''), fallback)
    void reportFailedRun({
      message,
      purchaseKeywords: {
        credits: code === 400 ? reviewRefusalKeywords.credits : [],
        membership: code === 403 ? [message] : reviewRefusalKeywords.membership,
      },
      isWanted,
      showMessage: showPageAlert,
      offerPurchase: (purchase, text) => offerPurchase(text, purchaseTexts[purchase]),
    })
  }

  /**
   * Chooses the recommended plot line for the chapter. If that line was deleted meanwhile, the user's earlier choice
   * stays.
   */
  function applyLineRecommendation() {
    const { recommended_line: recommended } = recommendation.options[chosenIndex.value!] ?? {}
    discard()
    if (!recommended) return showPageAlert('未获取到有效推荐')
    const kind = kindOf(recommended.type)
    const line =
      kind === 'main' ? plotLines.lines.value.main[0] : kind && plotLines.find(kind, recommended.id)
    if (!line)
      return showPageAlert(`未找到推荐线路(ID:${recommended.id},类型:${recommended.type})，请手动选择`)
    chooseLine(kind!, line)
    return showPageAlert(`✅ 已为您选择「${recommended.name || '未知线路'}」线路`)
  }

  function close() {
    if (recommendation.running) showToast('AI推荐中，请勿关闭页面')
    else isSheetOpen.value = false
  }
  function discard() {
    isSheetOpen.value = false
    recommendation.options = []
  }
  const kindName = (type = '') => lineKindInfo[kindOf(type)!]?.label ?? '线路'

  return { isSheetOpen, chosenIndex, recommendLines, applyLineRecommendation, close, discard, kindName }
}
