import { computed, ref, type Ref } from 'vue'
import type { WorldChapter } from '@/api/records/world-story'
import { countWords, type EditorText } from '@/components/editor/useEditorText'

/** How long the text is, and whether it has changed so much that its intelligence may be out of date. */
export function useWordCount(
  chapter: Ref<WorldChapter | null>,
  { editorText, editorOpen, activity, generating, wordCount }: EditorText,
) {
  /** As the service counts while it writes. */
  const streamWordCount = ref(0)
  /** Of the text that was last loaded, generated, saved or restored. */
  const knownWordCount = ref(0)

  const shownWordCount = computed(() => {
    if (activity.value === 'writing' && streamWordCount.value > 0) return streamWordCount.value
    if (wordCount.value || editorOpen.value) return wordCount.value
    return Number(chapter.value?.actual_word_count) || Number(chapter.value?.word_count) || 0
  })
  const textChanged = computed(() => !generating.value && wordCount.value !== knownWordCount.value)

  const noteText = (text = editorText.value) => void (knownWordCount.value = countWords(text))

  return { streamWordCount, shownWordCount, textChanged, noteText }
}
