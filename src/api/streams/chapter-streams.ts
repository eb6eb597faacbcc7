import { setStorage } from '@/platform/storage'
import { mayBeCharged } from '../outcomes'
import {
  containsAny,
  networkText,
  GENERATION_INTERRUPT_TEXT,
  chapterPurchaseKeywords,
  worldChapterPurchaseKeywords,
  streamNetworkKeywords,
} from '../failure-keywords'
import type { CharacterIntel, ForeshadowIntel, PlotLineIntel } from '../records/chapter-intel'
import type { LibrarySelection } from '../records/library'
import type { ChapterAnalysisRequest, ChapterTextRequest } from '../records/novel'
import type { ApiError, Id } from '../records/reply'
import { readableReason } from '../replies'
import { createApiError } from '../request-client'
import { readGeneration, throwParseError, type TextCallback } from './generations'
import { StreamFailure, type StreamEvent } from './stream-events'

/**
 * Shown if the service reports a network error, or an error without a reason, after a part of the chapter has
 * arrived.
 */
const brokenOffText = '网络中断，请检查网络后再次重试。若多次失败请联系运营老师。'

/** Receives the result of a chapter: its text, what AI has found in it, and the event that contained all this. */
type ChapterCallback = (
  text: string,
  wordCount: number,
  characters: CharacterIntel,
  foreshadows: ForeshadowIntel,
  plotLines: PlotLineIntel,
  event: StreamEvent,
) => void

const reportChapter = (event: StreamEvent, onDone?: ChapterCallback) =>
  onDone?.(
    event.content ?? '',
    event.word_count ?? 0,
    event.character_result ?? { status: 'no_config', differences: [] },
    event.foreshadow_result ?? { new: [], resolved: [], progressed: [], mentioned: [] },
    event.plot_line_result ?? { new_lines: [], user_events: [], progress: [] },
    event,
  )

/** Stores the last prompt on the device, for debugging. The app never reads it. */
function storePrompt(event: StreamEvent) {
  const {
    prompt_type,
    prompt,
    chapter_num,
    chapter_title = '',
    novel_title,
    extract_content_length,
    length,
  } = event
  const record = {
    prompt_type,
    prompt,
    chapter_num,
    chapter_title,
    novel_title,
    extract_content_length,
    length,
  }
  try {
    setStorage('debug_prompt', JSON.stringify({ ...record, timestamp: Date.now() }))
  } catch {
    // There is no space left for the prompt on the device. The prompt is only stored for debugging, so continue
    // without it.
  }
}

/**
 * Returns the text to show if a chapter could not be generated: the reason of the service if users can read it,
 * otherwise a text about the network.
 */
function chapterFailureText(failure: ApiError, hasText: boolean) {
  const { message } = failure
  if (containsAny(message, chapterPurchaseKeywords)) return message
  if (!(failure instanceof StreamFailure)) {
    if (mayBeCharged(failure)) return networkText
    return readableReason(failure) || networkText
  }
  const { serviceMessage } = failure
  const isNetworkError = containsAny(serviceMessage.toLowerCase(), streamNetworkKeywords)
  if (serviceMessage && !isNetworkError) return message
  return hasText ? brokenOffText : networkText
}

interface WorldChapterRequest {
  chapter_id: Id
  task_id?: string
  private_library?: LibrarySelection | null
  public_library_ids?: Id[]
}

export const chapterStreams = {
  /**
   * Generates the text of a chapter, or only analyses its characters and plot lines. On failure it calls `onError`
   * and then rejects.
   */
  async generateContentStream(
    chapter: ChapterTextRequest | ChapterAnalysisRequest,
    onContent?: TextCallback,
    onDone?: ChapterCallback,
    onError?: TextCallback,
  ) {
    let hasText = false
    const onInvalidLine = (line: string) => {
      // If the last event (`done`) cannot be read, the result is lost, so stop. If an earlier event cannot be read,
      // only a piece of the text is missing, so go on.
      if (/"done":\s*true/.test(line)) throwParseError()
      onError?.('数据解析失败，请稍后重试')
    }
    try {
      const events = readGeneration('chapter.php?action=generate_content_stream', chapter, { onInvalidLine })
      for await (const event of events) {
        if (event.type === 'prompt_debug') storePrompt(event)
        else if (event.done) reportChapter(event, onDone)
        else if (event.content) {
          hasText = true
          onContent?.(event.content)
        }
      }
    } catch (failure: any) {
      const text = chapterFailureText(failure, hasText)
      onError?.(text)
      // The user sees `text`. But keep the original message in `msg`: it may say that the user was not charged for
      // the failed chapter, and `mayBeCharged` looks for such words.
      const { message: msg } = failure
      throw failure instanceof StreamFailure ? failure : createApiError({ ...failure, msg, message: text })
    }
  },

  /**
   * Generates the outline of a chapter. There is no callback for errors: if the generation fails, the promise
   * rejects.
   */
  async generateChapterStream(novel: object, onContent?: TextCallback) {
    const rules = { endsAtDone: true, noReplyText: networkText }
    for await (const { content } of readGeneration(
      'chapter.php?action=generate_chapter_stream',
      novel,
      rules,
    ))
      if (content) onContent?.(content)
  },

  /**
   * Generates a chapter of a story in a world, and passes the text and any error to the callbacks.
   *
   * The app does not use this function at present. It uses `writeChapter` instead, which shows the text while AI is
   * still writing it.
   */
  generateWorldChapterContentStream(
    { chapter_id, task_id = '', private_library = null, public_library_ids = [] }: WorldChapterRequest,
    onEvent?: (event: StreamEvent) => void,
    onDone?: (event: StreamEvent) => void,
    onError?: TextCallback,
  ) {
    const chapter = { chapter_id, task_id, private_library, public_library_ids }
    const address = 'worldview.php?action=generate_chapter_content_stream'
    const read = async () => {
      let isEmpty = true
      for await (const event of readGeneration(address, chapter, {
        allowsAnySpacing: true,
        timeout: 600_000,
      })) {
        isEmpty = false
        if (event.type === 'error') onError?.(event.message || '生成失败')
        else if (event.type === 'done') onDone?.(event)
        else onEvent?.(event)
      }
      if (isEmpty) throw new Error(GENERATION_INTERRUPT_TEXT)
    }
    read().catch((failure) => {
      const isMeantForUser =
        failure instanceof StreamFailure || containsAny(failure.message, worldChapterPurchaseKeywords)
      onError?.(isMeantForUser ? failure.message : GENERATION_INTERRUPT_TEXT)
    })
  },
}
