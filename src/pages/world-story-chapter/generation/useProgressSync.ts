import { ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import { networkText } from '@/api/failure-keywords'
import type { GenerationHistoryItem } from '@/api/records/generation'
import type { ApiReply } from '@/api/records/reply'
import { replyData, rowsOrEmpty } from '@/api/replies'
import { countWords } from '@/components/editor/useEditorText'
import { sendPaidRequest } from '@/composables/send-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showAlert } from '@/shell/dialogs'
import { showPageTip } from '../show-page-tip'
import type { ChapterWorkspace } from '../workspace'
import { askForRun } from './ask-for-run'

const failedText = '同步进展失败，请稍后重试'
/** What was read and paid for all the same stands in the history, with its intelligence. */
const lostText = `${failedText}\n\n如果字包已扣除，可在“历史”中恢复刚才的版本，无需再次同步。`

/** Has the service read the text as it stands now. The text itself does not change. */
export function useProgressSync({ text, stored, words, intel }: ChapterWorkspace) {
  const { editorText, activity, generating } = text
  const { currentChapterId, chapter } = stored
  const asking = ref(false)
  const isWanted = useStillWanted()

  /** The service keeps each text that it has read, with what it has found there. Rejects while it cannot be asked. */
  async function findRead(content: string): Promise<ApiReply | undefined> {
    const history = await api.getWorldChapterHistory({ chapter_id: currentChapterId })
    if (!hasRequestedData(history)) throw history
    const versions = rowsOrEmpty<GenerationHistoryItem>(replyData(history))
    const version = versions.find(({ word_count }) => Number(word_count) === countWords(content))
    if (!version) return undefined
    const { content: read, intelligence } = replyData(
      await api.restoreWorldChapterHistory({ history_id: version.id }),
    )
    return read === content && intelligence ? { code: 200, data: { intelligence } } : undefined
  }

  function openSyncDialog() {
    if (editorText.value && words.textChanged.value) asking.value = true
    else showPageTip('请先编辑章节内容后再同步进展')
  }

  async function syncProgress() {
    asking.value = false
    if (generating.value) return
    if (!editorText.value.trim()) return showPageTip('章节正文为空，无法同步进展')
    activity.value = 'reading'
    const { title, chapter_title } = chapter.value!
    const content = editorText.value
    const sent = { chapter_id: currentChapterId, content, title: title || chapter_title || '' }
    let isSent = false
    const answer = await askForRun(
      sendPaidRequest({
        kind: 'synced-world-chapter',
        subject: currentChapterId,
        isWanted,
        canShowResult: isWanted,
        send(paidRequest) {
          paidRequest.markSent()
          isSent = paidRequest.isPending()
          return api.syncWorldChapterIntelligence(sent)
        },
        findResult: () => findRead(content),
        isRetryFree: true,
      }),
      () => (isSent ? lostText : networkText),
    )
    activity.value = undefined
    if ('tell' in answer) {
      if (answer.isLost && isSent) chapter.value!.has_generation_history = true
      return answer.tell(isWanted)
    }
    if (!isWanted()) return
    const found = intel.readIntel(answer.data.intelligence)
    if (!found) return void showAlert(failedText)
    intel.takeSynced(found)
    // The version that was read is kept, too.
    chapter.value!.has_generation_history = true
    await showAlert('同步进展完成，点击保存后将更新本章情报与记忆')
    if (isWanted()) intel.openIntelPanel()
  }

  return { asking, openSyncDialog, syncProgress }
}
