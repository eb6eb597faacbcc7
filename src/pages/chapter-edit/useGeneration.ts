import { nextTick } from 'vue'
import { creationRefusalKeywords, incompleteResultText } from '@/api/failure-keywords'
import type { ChapterTextRequest } from '@/api/records/novel'
import { runAiOnChapter } from '@/components/editor/run-ai-on-chapter'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { hideKeyboard } from '@/platform/system'
import { reportFailedRun } from '@/shell/report-failed-run'

/**
 * Lets AI write a text, and adds it to the end of the chapter. If AI stops too early, the part that has arrived is
 * added.
 */
export function useGeneration(chapterKey: () => string, append: (text: string) => void) {
  const isWanted = useStillWanted()
  const { running: generating, sendPaid } = usePaidRequest(isWanted)

  /** Resolves with true if AI has written the whole text. */
  async function generate(chapterRequest: ChapterTextRequest): Promise<boolean> {
    let text = ''
    const outcome = await sendPaid({
      kind: 'chapter_text',
      subject: chapterKey(),
      send: (paidRequest) => runAiOnChapter(chapterRequest, paidRequest, (piece) => void (text += piece)),
    }).catch((failure: Error) => failure)
    if (!outcome || !isWanted()) return false
    if (text) {
      // Closes the input method, which would otherwise overwrite the new text with the word that is being typed.
      hideKeyboard()
      await nextTick()
      append(text)
    }
    const message = outcome instanceof Error ? outcome.message : text ? '' : incompleteResultText
    if (message)
      void reportFailedRun({
        message,
        purchaseKeywords: creationRefusalKeywords,
        isWanted,
        showMessage: showToast,
      })
    else showToast({ title: '生成成功', icon: 'success' })
    return !message
  }

  return { generating, generate }
}

export type Generation = ReturnType<typeof useGeneration>
