import { ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import { cancelledText, networkText } from '@/api/failure-keywords'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { ApiReply } from '@/api/records/reply'
import { replyData, rowsOrEmpty } from '@/api/replies'
import { countWords } from '@/components/editor/useEditorText'
import { sendPaidRequest } from '@/composables/send-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { showPageTip } from '../show-dismissible-alert'
import type { ChapterWorkspace } from '../workspace'
import { awaitPaidReply } from './await-paid-reply'

const failedText = '同步进展失败，请稍后重试'
/**
 * Shown if the reply with the new intel (what AI has found about characters and plot) is lost. The service also
 * stores the intel in the history, where the user can restore it without paying again.
 */
const lostText = `${failedText}\n\n如果字包已扣除，可在“历史”中恢复刚才的版本，无需再次同步。`

/** In a sync (同步), AI reads the edited chapter and writes new intel. The text itself does not change. */
export function useProgressSync({ editor, storedChapter, wordCounter, intel }: ChapterWorkspace) {
  const { editorText, aiActivity, isAiBusy } = editor
  const { currentChapterId, chapter } = storedChapter
  const isDialogOpen = ref(false)
  const isWanted = useStillWanted()

  /**
   * Call this if the reply to a sync was lost. In a sync, AI reads the edited text and writes new intel about
   * characters and plot. The service may have stored this intel in the chapter's history, so it is looked up there.
   * Rejects if the history cannot be loaded.
   */
  async function findSyncResult(content: string): Promise<ApiReply | undefined> {
    const history = await api.getWorldChapterHistory({ chapter_id: currentChapterId })
    if (!hasRequestedData(history)) throw history
    const versions = rowsOrEmpty<GenerationHistoryItem>(replyData(history))
    const version = versions.find(({ word_count }) => Number(word_count) === countWords(content))
    if (!version) return undefined
    const { content: storedContent, intelligence } = replyData(
      await api.restoreWorldChapterHistory({ history_id: version.id }),
    )
    // If the page was closed meanwhile, it cannot show the intel. Rejecting keeps the request pending, so that the next
    // sync looks for the intel again instead of charging the user for new intel.
    if (!isWanted()) throw new Error(cancelledText)
    return storedContent === content && intelligence ? { code: 200, data: { intelligence } } : undefined
  }

  function openSyncDialog() {
    if (editorText.value && wordCounter.textChanged.value) isDialogOpen.value = true
    else showPageTip('请先编辑章节内容后再同步进展')
  }

  async function syncProgress() {
    isDialogOpen.value = false
    if (isAiBusy.value) return
    if (!editorText.value.trim()) return showPageTip('章节正文为空，无法同步进展')
    aiActivity.value = 'analysing'
    const { title, chapter_title } = chapter.value!
    const content = editorText.value
    const requestBody = { chapter_id: currentChapterId, content, title: title || chapter_title || '' }
    let isSent = false
    const reply = await awaitPaidReply(
      sendPaidRequest({
        kind: 'synced-world-chapter',
        subject: currentChapterId,
        isWanted,
        canShowResult: isWanted,
        send(paidRequest) {
          paidRequest.markSent()
          isSent = paidRequest.isPending()
          return api.syncWorldChapterIntelligence(requestBody)
        },
        findResult: () => findSyncResult(content),
        isRetryFree: true,
      }),
      { failedText, lostText: () => (isSent ? lostText : networkText) },
    )
    aiActivity.value = undefined
    if ('reportFailure' in reply) {
      if (reply.isLost && isSent) chapter.value!.has_generation_history = true
      return reply.reportFailure(isWanted)
    }
    if (!isWanted()) return
    const newIntel = intel.readIntel(reply.data.intelligence)
    if (!newIntel) return void showAlert(failedText)
    intel.showSyncedIntel(newIntel)
    // In each sync, the service also stores the text in the chapter's history. So there is a history now, and the
    // button 历史 appears.
    chapter.value!.has_generation_history = true
    await showAlert('同步进展完成，点击保存后将更新本章情报与记忆')
    if (isWanted()) intel.openIntelPanel()
  }

  return { isDialogOpen, openSyncDialog, syncProgress }
}
