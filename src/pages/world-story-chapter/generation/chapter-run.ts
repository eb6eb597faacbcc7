import type { WorldChapterIntel } from '@/api/records/world-story'
import type { StreamEvent } from '@/api/streams/stream-events'
import { showToast } from '@/platform/dialogs'
import type { ChapterWorkspace } from '../workspace'

const replacedTextHint = '生成前的正文可在“历史”中找到'

const textIn = ({ formatted_content }: StreamEvent, received: string) =>
  typeof formatted_content === 'string' && formatted_content.trim() ? formatted_content : received

/**
 * Empties the editor for a chapter that AI is about to write. Returns the functions that fill it, or restore the old
 * text after a failure.
 */
export function beginChapterRun({ editor, storedChapter, wordCounter, intel }: ChapterWorkspace) {
  const { intelButtonVisible, wordCost } = intel
  const wasButtonVisible = intelButtonVisible.value
  intelButtonVisible.value = false
  wordCounter.streamWordCount.value = wordCounter.shownWordCount.value
  const run = editor.beginRun()
  run.clearForNewText()

  return {
    /** Adds a piece of the text. AI often begins with empty lines, which are left out. */
    add: (piece: string, isWhole: boolean) =>
      run.add(editor.editorText.value ? piece : piece.trimStart(), isWhole),

    countWords: (count: number) => void (wordCost.value = wordCounter.streamWordCount.value = count),

    /** Shows the finished text. Returns false if AI has written nothing. */
    finish(lastEvent: StreamEvent, foundIntel: WorldChapterIntel | null) {
      const written = textIn(lastEvent, editor.editorText.value)
      if (!written.trim()) return false
      run.finish(written, foundIntel)
      wordCounter.resetWordCountChange()
      wordCost.value = Number(lastEvent.final_word_cost) || wordCost.value
      storedChapter.chapter.value!.actual_word_count = Number(lastEvent.actual_word_count) || wordCost.value
      intelButtonVisible.value = true
      if (run.hasReplacedText()) showToast(replacedTextHint)
      return true
    },

    /**
     * Call this if AI fails. If nothing has arrived, the old text returns to the editor. If a part of the new text
     * has arrived, it stays in the editor, and the returned sentence tells the user where to find the old text.
     */
    fail(foundIntel: WorldChapterIntel | null = null) {
      const isPartial = run.fail({ restoresOldText: false })
      if (isPartial) editor.pendingIntel.value = foundIntel
      else intelButtonVisible.value = wasButtonVisible
      return isPartial && run.hasReplacedText() ? `\n\n${replacedTextHint}。` : ''
    },
  }
}
