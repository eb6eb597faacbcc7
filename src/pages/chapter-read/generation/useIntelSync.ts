import { computed } from 'vue'
import { convertToFriendlyMessage } from '@/api'
import { chapterSyncRefusalKeywords } from '@/api/failure-keywords'
import { listOrEmpty } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import { runAiOnChapter } from '@/components/editor/run-ai-on-chapter'
import { countWords } from '@/components/editor/useEditorText'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showModal, showToast } from '@/platform/dialogs'
import { reportFailedRun } from '@/shell/report-failed-run'
import type { ChapterState } from '../useChapter'
import type { ChapterText } from '../useChapterText'

/**
 * Lets AI find the characters, foreshadowing and plot lines in the current text (同步进展). The text itself does not
 * change.
 */
export function useIntelSync(
  { chapter }: ChapterState,
  { editorText, aiActivity, isAiBusy }: ChapterText,
  onFinished: (event: StreamEvent, wordCount: number) => void,
) {
  const syncing = computed(() => aiActivity.value === 'analysing')
  const isWanted = useStillWanted()
  const { sendPaid } = usePaidRequest(isWanted)

  async function confirmPrice(wordCount: number) {
    const { confirm } = await showModal({
      title: '提示',
      content: [
        `本次同步进展将消耗 ${wordCount} 字数`,
        '同步过程中，AI将根据当前章节内容提取情报信息（角色、伏笔、剧情线等）',
        '⚠ 警告：同步进展仅针对对于修改后的文章或者续写文章同步进展，正常生成的章节正文不需要进行同步进展',
        '确认消耗字数并继续吗？',
      ].join('\n\n'),
      closesOnOutsideTap: true,
    })
    return confirm
  }

  async function requestSync() {
    const content = editorText.value
    const wordCount = countWords(content)
    if (!chapter.value || isAiBusy.value) return
    if (!wordCount) return showToast('章节内容为空，无法同步进展')
    const { id: chapter_id, timeline_ids } = chapter.value
    const body = { chapter_id, timeline_ids: listOrEmpty(timeline_ids), private_library: null, content }
    const outcome = await sendPaid({
      kind: 'chapter_sync',
      subject: chapter_id,
      confirmPrice: () => confirmPrice(wordCount),
      send(paidRequest) {
        aiActivity.value = 'analysing'
        return runAiOnChapter({ ...body, extract_mode: true }, paidRequest).finally(
          () => (aiActivity.value = undefined),
        )
      },
    }).catch((failure) => failure as Error)
    if (!outcome || !isWanted()) return
    if (!(outcome instanceof Error)) return onFinished(outcome.data!, wordCount)
    const { message } = outcome
    void reportFailedRun({
      message,
      purchaseKeywords: chapterSyncRefusalKeywords,
      isWanted,
      showMessage: () => showToast(`同步失败：${convertToFriendlyMessage(message)}`),
    })
  }

  return { syncing, requestSync }
}
