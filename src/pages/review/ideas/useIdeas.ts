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
import type { Records, ShownRecord } from '../records/useRecords'

export const mostIdeas = 10
const mostKept = 20

/** New stories modelled on an analysed book. The service keeps only those that were saved with their record. */
export function useIdeas({ record }: Records) {
  const ideasOpen = ref(false)
  const generating = ref(false)
  const saving = ref(false)
  const isWanted = useStillWanted()

  /** By record: each has cost one of ten tries. */
  const unsaved = ref<Record<string, string>>({})
  const device = useUnsavedBackup('book_ideas', '', () =>
    Object.keys(unsaved.value).length ? unsaved.value : null,
  )
  unsaved.value = device.read() ?? {}
  device.start()

  function note({ id, idea }: ShownRecord, isSaved: boolean) {
    const others = Object.entries(unsaved.value).filter(([record]) => record !== String(id))
    const kept = others.slice(1 - mostKept)
    unsaved.value = Object.fromEntries(isSaved ? kept : [...kept, [String(id), idea]])
    device.store()
  }

  function openImitation() {
    const shown = record.value!
    if (!shown.savedIdea) shown.idea ||= unsaved.value[String(shown.id)] ?? ''
    ideasOpen.value = true
  }

  /** A try may count although its answer was lost. False while the service cannot be asked either. */
  async function countAgain(asked: ShownRecord) {
    const reply = await api.getBookAnalysisDetail(asked.id!).catch(() => null)
    if (!isSuccess(reply)) return false
    asked.ideaCount = Math.max(asked.ideaCount, numberOrZero(reply?.data?.generate_count))
    return true
  }

  async function generateImitation() {
    const asked = record.value!
    if (generating.value) return
    if (!asked.id) return showToast('记录ID不存在')
    if (asked.ideaCount >= mostIdeas) return showToast(`已达到最大生成次数(${mostIdeas}次)`)
    generating.value = true
    const reply = await outcomeOf(api.generateImitationThinking({ log_id: asked.id }))
    const mayCount = isReplyLost(reply) && (await countAgain(asked))
    generating.value = false
    if (isSuccess(reply) && reply.data?.imitation_thinking) {
      asked.idea = reply.data.imitation_thinking
      asked.ideaCount = numberOrZero(reply.data.generate_count)
      return note(asked, false)
    }
    const usual = reply instanceof Error ? '网络异常，请检查网络后重试' : '生成失败，请稍后重试'
    const fallback = mayCount ? '没有收到答复，这次生成可能已计入次数' : usual
    const showMessage = () => void alertResult(isSuccess(reply) ? {} : reply, { fallback })
    await reportFailedRun({ message: replyText(reply, ''), isWanted, showMessage })
  }

  async function saveImitation() {
    const asked = record.value!
    const { id, idea } = asked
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
    asked.savedIdea = idea
    note(asked, true)
  }

  async function useImitation() {
    try {
      await copyText(record.value!.savedIdea)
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
