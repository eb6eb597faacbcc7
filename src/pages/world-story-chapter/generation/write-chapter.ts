import { API_BASE } from '@/api'
import {
  containsAny,
  incompleteText,
  interruptedText,
  worldChapterPurchaseKeywords,
  worldChapterNetworkKeywords,
} from '@/api/failure-keywords'
import { isHttpStatusText } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'
import { runStream } from '@/view-modules/run-stream'
import { startGeneration } from '@/view-modules/stream-fetcher'

interface Run {
  /** Its words are held back already. */
  paidRequest: PaidRequest
  onText: (piece: string, isWhole: boolean) => void
  onStatus: (text: string) => void
  onWordCount: (count: number) => void
}

interface WrittenChapter {
  /** The last event of a run that has come to its end. */
  done?: StreamEvent
  /** Why it has not. */
  failure: string
  /** As it came: a record, or anything else. */
  intelligence: unknown
}

const maxSilenceMs = 600_000
const failedText = '生成失败'
const textTypes = ['content', 'content_snapshot']

/** The service may go on writing all the same. Only what it says itself is another matter. */
function reasonFor(failure: string) {
  if (containsAny(failure, worldChapterPurchaseKeywords)) return failure
  const isLost = containsAny(failure.toLowerCase(), worldChapterNetworkKeywords) || isHttpStatusText(failure)
  return isLost || failure === incompleteText ? interruptedText : failure
}

/** One run of the service. */
export async function writeChapter(
  chapter: object,
  headers: Record<string, string>,
  { paidRequest, onText, onStatus, onWordCount }: Run,
): Promise<WrittenChapter> {
  let intelligence: unknown
  /** Why the service itself has given up. */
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
  return 'done' in outcome
    ? { done: outcome.done, failure: failedText, intelligence }
    : { failure: refusal || reasonFor(outcome.failure), intelligence }
}
