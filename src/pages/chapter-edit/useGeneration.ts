import { nextTick } from 'vue'
import { creationRefusalKeywords, incompleteText } from '@/api/failure-keywords'
import type { ChapterTextRequest } from '@/api/records/novel'
import { runChapter } from '@/components/editor/run-chapter'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { hideKeyboard } from '@/platform/system'
import { reportFailedRun } from '@/shell/report-failed-run'

/** Has the service write a text. It joins what stands in the editor when it comes. */
export function useGeneration(chapter: () => string, append: (text: string) => void) {
  const isWanted = useStillWanted()
  const { running: generating, request } = usePaidRequest(isWanted)

  /** True when the whole text has come. A part of one stays as well. */
  async function generate(wish: ChapterTextRequest): Promise<boolean> {
    let text = ''
    const outcome = await request({
      kind: 'chapter_text',
      subject: chapter(),
      send: (paidRequest) => runChapter(wish, paidRequest, (piece) => void (text += piece)),
    }).catch((failure: Error) => failure)
    if (!outcome || !isWanted()) return false
    if (text) {
      // An input method that is still composing would write over it.
      hideKeyboard()
      await nextTick()
      append(text)
    }
    const message = outcome instanceof Error ? outcome.message : text ? '' : incompleteText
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
