import { nextTick, ref } from 'vue'
import { cancelledText, creationRefusalWords, incompleteText } from '@/api/failure-words'
import { runChapter } from '@/components/editor/run-chapter'
import { askOnce } from '@/composables/ask-once'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { hideKeyboard } from '@/platform/system'
import { tellFailedRun } from '@/shell/failed-run'

/** Has the service write a text. It joins what stands in the editor when it comes. */
export function useGeneration(chapter: () => string, append: (text: string) => void) {
  const generating = ref(false)
  const isWanted = useStillWanted()

  /** True when the whole text has come. A part of one stays as well. */
  async function generate(wish: object): Promise<boolean> {
    if (generating.value) return false
    generating.value = true
    let text = ''
    const failure: Error | undefined = await askOnce({
      kind: 'chapter_text',
      subject: chapter(),
      isWanted,
      ask: (order) => runChapter(wish, order, (piece) => void (text += piece)),
    }).then(
      () => (text ? undefined : new Error(incompleteText)),
      (failure) => failure,
    )
    if (!isWanted()) return false
    if (text) {
      // An input method that is still composing would write over it.
      hideKeyboard()
      await nextTick()
      append(text)
    }
    generating.value = false
    if (!failure) showToast({ title: '生成成功', icon: 'success' })
    else if (failure.message !== cancelledText)
      void tellFailedRun({ message: failure.message, words: creationRefusalWords, isWanted, say: showToast })
    return !failure
  }

  return { generating, generate }
}

export type Generation = ReturnType<typeof useGeneration>
