import { API_BASE } from '@/api'
import {
  containsAny,
  incompleteResultText,
  GENERATION_INTERRUPT_TEXT,
  worldChapterPurchaseKeywords,
  worldChapterNetworkKeywords,
} from '@/api/failure-keywords'
import { isHttpStatusText } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'
import { runStream } from '@/view-modules/run-stream'
import { startGeneration } from '@/view-modules/stream-fetcher'

interface WriteOptions {
  /** The credits for this request are already reserved. */
  paidRequest: PaidRequest
  onText: (piece: string, isWhole: boolean) => void
  onStatus: (text: string) => void
  onWordCount: (count: number) => void
}

interface WriteResult {
  /** The last event of the stream. Missing if the stream broke off or the service reported an error. */
  finalEvent?: StreamEvent
  /**
   * The message for the user if the text is missing or incomplete. Always set, because even a stream that ends
   * normally may contain no text.
   */
  failureText: string
  /**
   * What AI has found about characters and plot, as the service has sent it: a record, JSON text, or something
   * unusable.
   */
  intelligence: unknown
}

const maxSilenceMs = 600_000
const failedText = '生成失败'
const textTypes = ['content', 'content_snapshot']

/**
 * Returns the message for the user. If the stream ended too early, or if the error is only an HTTP status or a
 * network error, this is `GENERATION_INTERRUPT_TEXT`, which says that the service goes on writing. Other messages stay
 * unchanged, such as the one about credits that may have been charged.
 */
function reasonFor(failure: string) {
  if (containsAny(failure, worldChapterPurchaseKeywords)) return failure
  const isLost = containsAny(failure.toLowerCase(), worldChapterNetworkKeywords) || isHttpStatusText(failure)
  return isLost || failure === incompleteResultText ? GENERATION_INTERRUPT_TEXT : failure
}

/** Has the service write the chapter, and passes the text on as it arrives. */
export async function writeChapter(
  chapter: object,
  headers: Record<string, string>,
  { paidRequest, onText, onStatus, onWordCount }: WriteOptions,
): Promise<WriteResult> {
  let intelligence: unknown
  /** The error that the service has reported in the stream. */
  let refusal = ''
  function onEvent(event: StreamEvent) {
    if (event.type === 'status' && event.message) onStatus(event.message)
    if (event.type === 'intelligence') intelligence = event.intelligence
    if (event.type === 'error') refusal = event.message || failedText
    if (Number(event.word_count)) onWordCount(Number(event.word_count))
  }
  const url = `${API_BASE}/worldview.php?action=generate_chapter_content_stream`
  const request = { method: 'POST', headers, body: JSON.stringify(chapter) }
  const outcome = await runStream((callbacks) => startGeneration(url, request, callbacks), onText, {
    paidRequest,
    maxSilenceMs,
    onEvent,
    isText: ({ type }) => textTypes.includes(type ?? 'content'),
  })
  return 'finalEvent' in outcome
    ? { finalEvent: outcome.finalEvent, failureText: failedText, intelligence }
    : { failureText: refusal || reasonFor(outcome.failure), intelligence }
}
