import { computed, inject, provide, type InjectionKey } from 'vue'
import type { WorldChapter, WorldChapterIntel } from '@/api/records/world-story'
import { numberOrZero } from '@/api/replies'
import { toEditorText } from '@/components/editor/to-editor-text'
import { useEditorText } from '@/components/editor/useEditorText'
import { useIntel } from './intel/useIntel'
import { useChapter } from './useChapter'
import { useWordCount } from './useWordCount'

/**
 * The state of a chapter's page, which its components share. `text` is the text in the editor, `stored` the chapter
 * as the service has it.
 */
function createWorkspace() {
  const text = useEditorText<WorldChapterIntel>()
  const stored = useChapter(openRecord)
  const counter = useWordCount(stored.chapter, text)
  const intel = useIntel(text, stored.cast)

  function openRecord({ content_text, content, intelligence_json, final_word_cost }: WorldChapter) {
    const found = intel.readIntel(intelligence_json)
    text.load(toEditorText(content_text || content), found)
    counter.resetWordCountChange()
    intel.wordCost.value = numberOrZero(final_word_cost)
    intel.intelButtonVisible.value = found !== null || text.wordCount.value > 0
  }

  /**
   * True if the editor is open or contains text. An open editor without text counts as well, so that the layout does
   * not move when the user types the first character.
   */
  const hasEditor = computed(() => text.editorOpen.value || text.editorText.value !== '')

  return { text, hasEditor, stored, counter, intel }
}

export type ChapterWorkspace = ReturnType<typeof createWorkspace>

const key: InjectionKey<ChapterWorkspace> = Symbol('world chapter')

export function provideChapter() {
  const workspace = createWorkspace()
  provide(key, workspace)
  return workspace
}

export const useChapterWorkspace = () => inject(key)!
