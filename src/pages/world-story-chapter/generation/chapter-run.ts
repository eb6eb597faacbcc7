import type { WorldChapterIntel } from '@/api/records/world-story'
import type { StreamEvent } from '@/api/streams/stream-events'
import { showToast } from '@/platform/dialogs'
import type { ChapterWorkspace } from '../workspace'

const asideText = '生成前的正文可在“历史”中找到'

const textIn = ({ formatted_content }: StreamEvent, received: string) =>
  typeof formatted_content === 'string' && formatted_content.trim() ? formatted_content : received

/** What a run does to the page, and gives back when it brings no text. */
export function beginChapterRun({ text, stored, words, intel }: ChapterWorkspace) {
  const { intelButtonVisible, wordCost } = intel
  const hadIntel = intelButtonVisible.value
  intelButtonVisible.value = false
  words.streamWordCount.value = words.shownWordCount.value
  const run = text.beginRun()
  run.startWriting()

  return {
    /** A model begins with empty lines. */
    add: (piece: string, isWhole: boolean) =>
      run.add(text.editorText.value ? piece : piece.trimStart(), isWhole),

    countWords: (count: number) => void (wordCost.value = words.streamWordCount.value = count),

    /** False when there is no text. */
    finish(done: StreamEvent, found: WorldChapterIntel | null) {
      const written = textIn(done, text.editorText.value)
      if (!written.trim()) return false
      run.finish(written, found)
      words.noteText()
      wordCost.value = Number(done.final_word_cost) || wordCost.value
      stored.chapter.value!.actual_word_count = Number(done.actual_word_count) || wordCost.value
      intelButtonVisible.value = true
      if (run.hasReplacedText()) showToast(asideText)
      return true
    },

    /** Returns what its author has to know of the former text: where it is, if a part of the new one stays. */
    fail(found: WorldChapterIntel | null = null) {
      const isPartial = run.fail({ replacing: false })
      if (isPartial) text.pendingIntel.value = found
      else intelButtonVisible.value = hadIntel
      return isPartial && run.hasReplacedText() ? `\n\n${asideText}。` : ''
    },
  }
}
