import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { GENERATION_INTERRUPT_TEXT, maybeChargedText, networkText } from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { LibrarySelection } from '@/api/records/library'
import { publicIdsOf } from '@/components/libraries/library-entries'
import { hasPendingRequest, createPaidRequest } from '@/composables/create-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { showPageTip } from '../show-dismissible-alert'
import { targetWordsOf } from '../target-words'
import type { ChapterWorkspace } from '../workspace'
import { awaitPaidReply } from './await-paid-reply'
import { beginChapterRun } from './chapter-run'
import { writeChapter } from './write-chapter'

/**
 * Part of the messages about a lost reply. The service stores the finished text in the history, even if the app never
 * receives it.
 */
const laterInHistoryText = '写好的正文会出现在“历史”中。'
const retryQuestion = {
  title: '提示',
  content: `上次没有收到答复，可能仍在生成，也可能已经扣费。${laterInHistoryText}再次生成会另外扣费。`,
  confirmText: '仍要生成',
}

/**
 * Lets AI write the whole chapter. The user picks library entries (such as scenes or words) that AI should use, and
 * confirms the price. Then credits are reserved, and the text appears as it is written.
 */
export function useGeneration(
  workspace: ChapterWorkspace,
  pickMaterials: () => Promise<LibrarySelection | null>,
) {
  const { editor, storedChapter, intel } = workspace
  const { currentChapterId, chapter, locked } = storedChapter
  const runStatusText = ref('')
  /**
   * The library entries that AI should use in the chapter. Only set while the app asks the user to accept the price
   * of the chapter.
   */
  const pendingSelection = shallowRef<LibrarySelection | null>(null)
  const preDeductWords = computed(() => targetWordsOf(chapter.value))
  const isWanted = useStillWanted()
  const requestKey = { kind: 'world_chapter', subject: currentChapterId }
  const newPaidRequest = () => createPaidRequest({ ...requestKey, isWanted, retryQuestion })
  /** Whether AI was asked to write this chapter, but the text has not arrived. It may still appear in the history. */
  const hasPendingRun = () => hasPendingRequest(requestKey)

  async function openGenerateDialog() {
    if (editor.isAiBusy.value) return
    if (locked.value) return showPageTip('该章节正在审核中或已发布，禁止生成')
    if (!(await newPaidRequest().confirmRetry())) return
    const selection = await pickMaterials().catch(() => null)
    if (selection && isWanted()) pendingSelection.value = selection
  }

  async function startGeneration() {
    const selection = pendingSelection.value
    pendingSelection.value = null
    if (!selection || editor.isAiBusy.value) return
    const run = beginChapterRun(workspace)
    const chapter_id = currentChapterId
    const public_library_ids = publicIdsOf(selection)
    // Read the login before the credits are reserved. If another user signs in meanwhile, the text is still requested
    // for the user who pays for it.
    const headers = { 'Content-Type': 'application/json', ...loginHeader() }

    runStatusText.value = '正在预扣字包...'
    const paidRequest = newPaidRequest()
    paidRequest.markSent()
    const reservation = await awaitPaidReply(
      api.preDeductWorldChapterWords({ chapter_id, public_library_ids }),
      {
        failedText: '生成失败，请稍后重试',
        lostText: () => (paidRequest.isPending() ? maybeChargedText : networkText),
      },
    )
    if ('reportFailure' in reservation) {
      if (!reservation.mayBeCharged) paidRequest.markReplied(false)
      run.fail()
      return reservation.reportFailure(isWanted)
    }

    // The credits are reserved, so the text is requested even if the user has left the page.
    runStatusText.value = 'AI 正在努力创作中...'
    chapter.value!.has_generation_history = true
    const task_id = String(reservation.data.task_id ?? '')
    const { finalEvent, failureText, intelligence } = await writeChapter(
      { chapter_id, task_id, private_library: selection, public_library_ids },
      headers,
      {
        paidRequest,
        onText: run.add,
        onStatus: (status) => (runStatusText.value = status),
        onWordCount: run.countWords,
      },
    )
    if (!isWanted()) return
    const newIntel = intel.readIntel(intelligence)
    if (finalEvent && run.finish(finalEvent, newIntel)) return intel.openIntelPanel()
    // `GENERATION_INTERRUPT_TEXT` already says that the text will be in the history.
    const needsHint = paidRequest.isPending() && failureText !== GENERATION_INTERRUPT_TEXT
    const hint = needsHint ? `\n\n如果服务端已开始写作，${laterInHistoryText}` : ''
    const message = failureText + hint + run.fail(newIntel)
    void reportFailedRun({ message, isWanted, showMessage: showAlert })
  }

  return {
    pendingSelection,
    preDeductWords,
    runStatusText,
    hasPendingRun,
    openGenerateDialog,
    startGeneration,
  }
}
