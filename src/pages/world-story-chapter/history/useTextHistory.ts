import { reactive, ref } from 'vue'
import { api } from '@/api'
import { isNotRefused, hasRequestedData } from '@/api/outcomes'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { Id } from '@/api/records/reply'
import type { WorldChapterIntel } from '@/api/records/world-story'
import { replyData, rowsOrEmpty, numberOrZero } from '@/api/replies'
import { normalizeChapterText } from '@/components/editor/normalize-chapter-text'
import type { TextWithIntel } from '@/components/editor/useEditorText'
import { usePagedList } from '@/composables/usePagedList'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { showAlert } from '@/shell/dialogs'
import { reportOutcome } from '@/shell/report-outcome'
import { showPageTip } from '../show-dismissible-alert'
import type { ChapterWorkspace } from '../workspace'

const busyText = '正文还在生成，请稍候再恢复'

/**
 * The earlier texts of a chapter: the versions that the service stores, and replaced texts that exist only on this
 * device.
 */
export function useTextHistory({ editor, storedChapter, wordCounter, intel }: ChapterWorkspace) {
  const { currentChapterId, chapter, locked } = storedChapter
  const isHistoryOpen = ref(false)
  const isWanted = useStillWanted()

  const historyList = reactive(
    usePagedList<GenerationHistoryItem>(async () => {
      const reply = await api.getWorldChapterHistory({ chapter_id: currentChapterId })
      if (!hasRequestedData(reply)) throw reply
      // The service sends all versions in one reply, so there is only one page.
      return { list: rowsOrEmpty(replyData(reply)), pagination: { total_pages: 1 } }
    }),
  )

  function openHistory() {
    if (locked.value) return showPageTip('该章节正在审核中或已发布，禁止切换版本')
    isHistoryOpen.value = true
    void historyList.clearAndReload()
  }

  function closeAfterRestore() {
    intel.intelButtonVisible.value = true
    isHistoryOpen.value = false
  }

  function restoreReplacedText(replacedText: TextWithIntel<WorldChapterIntel>) {
    if (editor.isAiBusy.value) return showPageTip(busyText)
    editor.restoreText(replacedText)
    closeAfterRestore()
    showToast('已恢复到编辑器，请保存')
  }

  let restoring = false
  async function restoreHistory(history_id: Id) {
    if (editor.isAiBusy.value) return showPageTip(busyText)
    if (restoring) return
    restoring = true
    const request = api.restoreWorldChapterHistory({ history_id })
    const texts = { refusalText: '恢复失败', noReplyText: '恢复失败' }
    const reply = await reportOutcome(request, { ...texts, isAccepted: isNotRefused, showMessage: showAlert })
    restoring = false
    if (!reply || !isWanted()) return
    if (editor.isAiBusy.value) return showPageTip(busyText)
    const { content, word_count, word_cost, intelligence } = replyData(reply)
    if (typeof content !== 'string' || !content.trim()) return void showAlert('恢复失败')
    editor.restoreFromHistory(normalizeChapterText(content), intel.readIntel(intelligence))
    wordCounter.resetWordCountChange()
    intel.wordCost.value = numberOrZero(word_cost)
    chapter.value!.actual_word_count = numberOrZero(word_count)
    closeAfterRestore()
    void showAlert('恢复成功')
  }

  return { isHistoryOpen, historyList, openHistory, restoreHistory, restoreReplacedText }
}
