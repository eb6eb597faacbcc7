import { ref } from 'vue'
import { api } from '@/api'
import { isReplyLost, outcomeOf } from '@/api/outcomes'
import { isSuccess, numberOrZero, replyText } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { showToast } from '@/platform/dialogs'
import { switchTab } from '@/platform/pages'
import { copyText } from '@/platform/system'
import { alertResult, showConfirm } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { reportOutcome } from '@/shell/report-outcome'
import type { AnalysisRecords, ShownRecord } from '../records/useAnalysisRecords'

export const maxIdeas = 10
const maxStoredIdeas = 20

/**
 * Lets AI write ideas for new stories, based on an analysed book. The service only stores the ideas that the user
 * saves, so the latest unsaved ones are stored on the device.
 */
export function useIdeas({ shownRecord }: AnalysisRecords) {
  const ideasOpen = ref(false)
  const generating = ref(false)
  const saving = ref(false)
  const isWanted = useStillWanted()

  /**
   * The latest unsaved idea for each analysis, by the id of the analysis. AI writes only ten ideas for an analysis,
   * so none should be lost.
   */
  const unsavedIdeas = ref<Record<string, string>>({})
  const backup = useUnsavedBackup('book_ideas', '', () =>
    Object.keys(unsavedIdeas.value).length ? unsavedIdeas.value : null,
  )
  unsavedIdeas.value = backup.read() ?? {}
  backup.start()

  function updateBackup({ id, idea }: ShownRecord, isSaved: boolean) {
    const others = Object.entries(unsavedIdeas.value).filter(([analysisId]) => analysisId !== String(id))
    const kept = others.slice(1 - maxStoredIdeas)
    unsavedIdeas.value = Object.fromEntries(isSaved ? kept : [...kept, [String(id), idea]])
    backup.store()
  }

  function openImitation() {
    const analysis = shownRecord.value!
    if (!analysis.savedIdea) analysis.idea ||= unsavedIdeas.value[String(analysis.id)] ?? ''
    ideasOpen.value = true
  }

  /**
   * Loads how many ideas AI has written for this analysis. After a lost reply, the service may have counted an idea
   * that the user never received. Resolves with false if the number cannot be loaded.
   */
  async function reloadIdeaCount(analysis: ShownRecord) {
    const reply = await api.getBookAnalysisDetail(analysis.id!).catch(() => null)
    if (!isSuccess(reply)) return false
    analysis.ideaCount = Math.max(analysis.ideaCount, numberOrZero(reply?.data?.generate_count))
    return true
  }

  async function generateImitation() {
    const analysis = shownRecord.value!
    if (generating.value) return
    if (!analysis.id) return showToast('记录ID不存在')
    if (analysis.ideaCount >= maxIdeas) return showToast(`已达到最大生成次数(${maxIdeas}次)`)
    generating.value = true
    const reply = await outcomeOf(api.generateImitationThinking({ log_id: analysis.id }))
    const mayBeCounted = isReplyLost(reply) && (await reloadIdeaCount(analysis))
    generating.value = false
    if (isSuccess(reply) && reply.data?.imitation_thinking) {
      analysis.idea = reply.data.imitation_thinking
      analysis.ideaCount = numberOrZero(reply.data.generate_count)
      return updateBackup(analysis, false)
    }
    const usualFailureText = reply instanceof Error ? '网络异常，请检查网络后重试' : '生成失败，请稍后重试'
    const failedText = mayBeCounted ? '没有收到答复，这次生成可能已计入次数' : usualFailureText
    const showMessage = () => void alertResult(isSuccess(reply) ? {} : reply, { failedText })
    await reportFailedRun({ message: replyText(reply, ''), isWanted, showMessage })
  }

  async function saveImitation() {
    const analysis = shownRecord.value!
    const { id, idea } = analysis
    if (!id || !idea) return showToast('请先生成仿写思路')
    if (saving.value) return
    saving.value = true
    const isSaved = await reportOutcome(api.saveImitationThinking({ log_id: id, imitation_thinking: idea }), {
      successText: '保存成功',
      refusalText: '保存失败',
      noReplyText: '保存失败，请重试',
    })
    saving.value = false
    if (!isSaved) return
    analysis.savedIdea = idea
    updateBackup(analysis, true)
  }

  async function useImitation() {
    try {
      await copyText(shownRecord.value!.savedIdea)
    } catch {
      return showToast('复制失败')
    }
    const question = { title: '已复制', confirmText: '前往创作中心' }
    if (await showConfirm('思路已复制！是否前往创作中心使用？', question))
      await switchTab('/pages/novels/novels')
  }

  return { ideasOpen, generating, openImitation, generateImitation, saveImitation, useImitation }
}

export type Ideas = ReturnType<typeof useIdeas>
