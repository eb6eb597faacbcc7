import { nextTick } from 'vue'
import { creationRefusalKeywords, incompleteResultText } from '@/api/failure-keywords'
import type { ChapterTextRequest } from '@/api/records/novel'
import { runAiOnChapter } from '@/components/editor/run-ai-on-chapter'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { hideKeyboard } from '@/platform/system'
import { reportPaidFailure } from '@/shell/report-paid-failure'

/** Lets AI write a text, which is added to the text in the editor when it is complete. */
export function useGeneration(chapterKey: () => string, append: (text: string) => void) {
  const isWanted = useStillWanted()
  const { running: generating, sendPaid } = usePaidRequest(isWanted)

  /** Returns whether the whole text has arrived. If only a part has arrived, that part is added to the editor. */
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
      void reportPaidFailure({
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
