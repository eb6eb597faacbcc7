import { computed, ref, type Ref } from 'vue'
import type { WorldChapter } from '@/api/records/world-story'
import { countWords, type EditorText } from '@/components/editor/useEditorText'

/**
 * The length of the chapter's text. If it has changed, the intel (what AI has found about characters and plot) may be
 * outdated. The page then offers a sync (同步), in which AI reads the text again.
 */
export function useWordCount(
  chapter: Ref<WorldChapter | null>,
  { editorText, editorOpen, aiActivity, isAiBusy, wordCount }: EditorText,
) {
  /** The length that the service reports while it writes. */
  const streamWordCount = ref(0)
  /**
   * The length when the text was last loaded, generated, saved, or restored from a version that the service stores.
   */
  const referenceWordCount = ref(0)

  const shownWordCount = computed(() => {
    if (aiActivity.value === 'writing' && streamWordCount.value > 0) return streamWordCount.value
    if (wordCount.value || editorOpen.value) return wordCount.value
    return Number(chapter.value?.actual_word_count) || Number(chapter.value?.word_count) || 0
  })
  const textChanged = computed(() => !isAiBusy.value && wordCount.value !== referenceWordCount.value)

  const resetWordCountChange = (text = editorText.value) => void (referenceWordCount.value = countWords(text))

  return { streamWordCount, shownWordCount, textChanged, resetWordCountChange }
}
