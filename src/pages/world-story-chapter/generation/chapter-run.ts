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
export function beginChapterRun({ text, stored, counter, intel }: ChapterWorkspace) {
  const { intelButtonVisible, wordCost } = intel
  const hadIntel = intelButtonVisible.value
  intelButtonVisible.value = false
  counter.streamWordCount.value = counter.shownWordCount.value
  const run = text.beginRun()
  run.startWriting()

  return {
    /** Adds a piece of the text. AI often begins with empty lines, which are left out. */
    add: (piece: string, isWhole: boolean) =>
      run.add(text.editorText.value ? piece : piece.trimStart(), isWhole),

    showWordCount: (count: number) => void (wordCost.value = counter.streamWordCount.value = count),

    /** Shows the finished text. Returns false if AI has written nothing. */
    finish(done: StreamEvent, found: WorldChapterIntel | null) {
      const written = textIn(done, text.editorText.value)
      if (!written.trim()) return false
      run.finish(written, found)
      counter.resetWordCountChange()
      wordCost.value = Number(done.final_word_cost) || wordCost.value
      stored.chapter.value!.actual_word_count = Number(done.actual_word_count) || wordCost.value
      intelButtonVisible.value = true
      if (run.hasReplacedText()) showToast(replacedTextHint)
      return true
    },

    /**
     * Keeps a partial text, or restores the old one if nothing has arrived. Returns a sentence for the user that says
     * where to find a replaced text.
     */
    fail(found: WorldChapterIntel | null = null) {
      const isPartial = run.fail({ replacing: false })
      if (isPartial) text.pendingIntel.value = found
      else intelButtonVisible.value = hadIntel
      return isPartial && run.hasReplacedText() ? `\n\n${replacedTextHint}。` : ''
    },
  }
}
