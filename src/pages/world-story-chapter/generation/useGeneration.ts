import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { maybeChargedText, networkText } from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { LibrarySelection } from '@/api/records/library'
import { publicIdsOf } from '@/components/libraries/library-entries'
import { hasPendingRequest, createPaidRequest } from '@/composables/create-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import { showPageTip } from '../show-page-tip'
import { targetWordsOf } from '../target-words'
import type { ChapterWorkspace } from '../workspace'
import { askForRun } from './ask-for-run'
import { beginChapterRun } from './chapter-run'
import { writeChapter } from './write-chapter'

/** The service keeps what it writes. */
const keptText = '写好的正文会出现在“历史”中。'
const retryQuestion = {
  title: '提示',
  content: `上次没有收到答复，可能仍在生成，也可能已经扣费。${keptText}再次生成会另外扣费。`,
  confirmText: '仍要生成',
}

/** Writes the whole chapter: materials, words that are held back, and the text as it arrives. */
export function useGeneration(
  workspace: ChapterWorkspace,
  pickMaterials: () => Promise<LibrarySelection | null>,
) {
  const { text, stored, intel } = workspace
  const { currentChapterId, chapter, locked } = stored
  const runStatusText = ref('')
  /** Of the run whose price is being asked. */
  const pendingSelection = shallowRef<LibrarySelection | null>(null)
  const preDeductWords = computed(() => targetWordsOf(chapter.value))
  const isWanted = useStillWanted()
  const ordered = { kind: 'world_chapter', subject: currentChapterId }
  const newPaidRequest = () => createPaidRequest({ ...ordered, isWanted, retryQuestion })
  /** Of a run that was left: its text will stand in the history. */
  const mayCome = () => hasPendingRequest(ordered)

  async function openGenerateDialog() {
    if (text.generating.value) return
    if (locked.value) return showPageTip('该章节正在审核中或已发布，禁止生成')
    if (!(await newPaidRequest().confirmRetry())) return
    const selection = await pickMaterials().catch(() => null)
    if (selection && isWanted()) pendingSelection.value = selection
  }

  async function startGeneration() {
    const selection = pendingSelection.value
    pendingSelection.value = null
    if (!selection || text.generating.value) return
    const run = beginChapterRun(workspace)
    const chapter_id = currentChapterId
    const public_library_ids = publicIdsOf(selection)
    // Whoever signs in meanwhile has nothing to do with this run.
    const headers = { 'Content-Type': 'application/json', ...loginHeader() }

    runStatusText.value = '正在预扣字包...'
    const paidRequest = newPaidRequest()
    paidRequest.markSent()
    const held = await askForRun(api.preDeductWorldChapterWords({ chapter_id, public_library_ids }), () =>
      paidRequest.isPending() ? maybeChargedText : networkText,
    )
    if ('tell' in held) {
      if (!held.mayBePaid) paidRequest.markReplied(false)
      run.fail()
      return held.tell(isWanted)
    }

    // Paid for, it is written whether or not anybody still waits for it here.
    runStatusText.value = 'AI 正在努力创作中...'
    chapter.value!.has_generation_history = true
    const task_id = String(held.data.task_id ?? '')
    const { done, failure, intelligence } = await writeChapter(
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
    const found = intel.readIntel(intelligence)
    if (done && run.finish(done, found)) return intel.openIntelPanel()
    const hint = paidRequest.isPending() ? `\n\n如果服务端已开始写作，${keptText}` : ''
    const message = failure + hint + run.fail(found)
    void reportFailedRun({ message, isWanted, showMessage: showAlert })
  }

  return { pendingSelection, preDeductWords, runStatusText, mayCome, openGenerateDialog, startGeneration }
}
