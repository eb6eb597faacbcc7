import { computed, inject, provide, type InjectionKey } from 'vue'
import type { WorldChapter, WorldChapterIntel } from '@/api/records/world-story'
import { numberOrZero } from '@/api/replies'
import { toEditorText } from '@/components/editor/to-editor-text'
import { useEditorText } from '@/components/editor/useEditorText'
import { useIntel } from './intel/useIntel'
import { useChapter } from './useChapter'
import { useWordCount } from './useWordCount'

/** What the parts of one chapter's page share. The intelligence stays with its text, saved or not. */
function createWorkspace() {
  const text = useEditorText<WorldChapterIntel>()
  const stored = useChapter(takeStored)
  const words = useWordCount(stored.chapter, text)
  const intel = useIntel(text, stored.cast)

  function takeStored({ content_text, content, intelligence_json, final_word_cost }: WorldChapter) {
    const found = intel.readIntel(intelligence_json)
    text.load(toEditorText(content_text || content), found)
    words.noteText()
    intel.wordCost.value = numberOrZero(final_word_cost)
    intel.intelButtonVisible.value = found !== null || text.wordCount.value > 0
  }

  /** Also while it is empty: nothing moves at the first character. */
  const hasEditor = computed(() => text.editorOpen.value || text.editorText.value !== '')

  return { text, hasEditor, stored, words, intel }
}

export type ChapterWorkspace = ReturnType<typeof createWorkspace>

const key: InjectionKey<ChapterWorkspace> = Symbol('world chapter')

export function provideChapter() {
  const workspace = createWorkspace()
  provide(key, workspace)
  return workspace
}

export const useChapterWorkspace = () => inject(key)!
