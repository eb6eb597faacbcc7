import { computed, inject, provide, type InjectionKey } from 'vue'
import type { WorldChapter, WorldChapterIntel } from '@/api/records/world-story'
import { numberOrZero } from '@/api/replies'
import { normalizeChapterText } from '@/components/editor/normalize-chapter-text'
import { useEditorText } from '@/components/editor/useEditorText'
import { useIntel } from './intel/useIntel'
import { useChapter } from './useChapter'
import { useWordCount } from './useWordCount'

/**
 * The state of a chapter's page, which its components share. `editor` holds the text as the user sees it,
 * `storedChapter` the chapter as the service has it.
 */
function createWorkspace() {
  const editor = useEditorText<WorldChapterIntel>()
  const storedChapter = useChapter(showLoadedChapter)
  const wordCounter = useWordCount(storedChapter.chapter, editor)
  const intel = useIntel(editor, storedChapter.cast)

  const textIn = ({ content_text, content, intelligence_json }: WorldChapter) => ({
    text: normalizeChapterText(content_text || content),
    intel: intel.readIntel(intelligence_json),
  })

  function showLoadedChapter(record: WorldChapter) {
    const { text, intel: found } = textIn(record)
    editor.setSavedText(text, found)
    wordCounter.resetWordCountChange()
    intel.wordCost.value = numberOrZero(record.final_word_cost)
    intel.intelButtonVisible.value = found !== null || editor.wordCount.value > 0
  }

  /** Loads the chapter again. Resolves with its text, or with null if the chapter is locked. */
  async function loadText() {
    const record = await storedChapter.refreshFacts()
    return storedChapter.locked.value ? null : textIn(record)
  }

  /**
   * True if the editor is open or contains text. An open editor without text counts as well, so that the layout does
   * not move when the user types the first letter.
   */
  const hasEditor = computed(() => editor.editorOpen.value || editor.editorText.value !== '')

  return { editor, hasEditor, storedChapter, loadText, wordCounter, intel }
}

export type ChapterWorkspace = ReturnType<typeof createWorkspace>

const key: InjectionKey<ChapterWorkspace> = Symbol('world chapter')

export function provideChapterWorkspace() {
  const workspace = createWorkspace()
  provide(key, workspace)
  return workspace
}

export const useChapterWorkspace = () => inject(key)!
