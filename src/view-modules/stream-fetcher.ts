import { serviceReply, isServiceReply } from '@/api/outcomes'
import { containsAny, networkText, streamNetworkKeywords } from '@/api/failure-keywords'
import { confirmGenerationQuote, type IsWanted } from '@/api/quote'
import type { ApiError } from '@/api/records/reply'
import { createApiError } from '@/api/request-client'
import {
  linesOf,
  readEvents,
  errorMessageIn,
  StreamFailure,
  type StreamEvent,
  type StreamRules,
} from '@/api/streams/stream-events'
import { openStream, type HttpStream } from '@/platform/http'
import { readText } from '@/platform/http-parts'
import { parseServiceJson } from '@/platform/reply-fields'

export interface StreamRequest {
  method?: string
  headers?: Record<string, string>
  /** JSON text. */
  body?: string
  isWanted?: IsWanted
}

/** The callbacks of one text stream. They never receive events of another stream. */
export interface StreamCallbacks {
  onChunk?: (event: StreamEvent) => void
  /** The stream has ended. The page has to check whether the text is complete. */
  onComplete?: () => void
  /**
   * `reason` is a text, or an error with a `message`. If the error has `isReplyLost`, the service may still be
   * writing.
   */
  onError?: (reason: unknown) => void
}

interface StreamFormat extends StreamRules {
  statusText(reply: HttpStream): string
}

async function* readStream(
  url: string,
  { method, headers, body }: StreamRequest,
  format: StreamFormat,
): AsyncGenerator<StreamEvent, void> {
  // There is no time limit, because an AI model may think for minutes before its first word.
  const reply = await openStream({ url, method, headers, data: body, timeout: 0 })
  const { status } = reply
  if (status < 200 || status > 299) {
    const data = parseServiceJson(await readText(reply.body).catch(() => ''))
    const response = { status, data }
    const message = errorMessageIn(serviceReply(response)) || format.statusText(reply)
    throw createApiError({ message, response, isReplyLost: !isServiceReply(response) })
  }
  if (status === 204 || status === 205) throw new Error('响应没有包含数据流')
  yield* readEvents(linesOf(reply.body), format)
}

/**
 * Returns the reason that is passed to `onError`. If the service itself has reported the error in the stream, this is
 * the text of the error. If the connection broke, it is an error with `isReplyLost`, because the service may still be
 * writing.
 */
function failureReason(failure: Error) {
  if (failure instanceof StreamFailure) return failure.message
  const { message, response, isReplyLost = true } = failure as Error & Partial<ApiError>
  const isNetwork = containsAny(message.toLowerCase(), streamNetworkKeywords)
  return createApiError({ message: isNetwork ? networkText : message, response, isReplyLost })
}

/** Calls a function of the page. If it throws an error, the generation continues, because it is already paid for. */
function callSafely<A extends unknown[]>(callback: ((...values: A) => void) | undefined, ...values: A) {
  try {
    callback?.(...values)
  } catch (fault) {
    console.error(fault)
  }
}

/**
 * Passes each event of a stream to the page, and then reports either the end or an error, exactly once. A stream
 * cannot be stopped: it continues when the user leaves the page.
 */
async function forwardEvents(
  events: AsyncIterable<StreamEvent>,
  { onChunk, onComplete, onError }: StreamCallbacks,
) {
  try {
    for await (const event of events) callSafely(onChunk, event)
  } catch (failure) {
    return callSafely(onError, failureReason(failure as Error))
  }
  callSafely(onComplete)
}

const generationFormat: StreamFormat = {
  endsAtDone: true,
  statusText: ({ status, statusText }) =>
    status === 504 ? networkText : [`HTTP ${status}`, statusText].filter(Boolean).join(': '),
}

/** The stream of a short story may send more events after an event with `done`, so reading must not end there. */
const shortStoryFormat: StreamFormat = { statusText: ({ status }) => `HTTP ${status}` }

/**
 * Starts a text stream. If it costs credits, the user confirms the price first. Resolves with true when the request
 * is sent, or with false if the price was not confirmed. The outcome of the stream is reported only by the callbacks.
 */
export async function startGeneration(
  url: string,
  request: StreamRequest,
  callbacks: StreamCallbacks,
): Promise<boolean> {
  const { method = 'GET', body, isWanted } = request
  try {
    const isPriced = method.toUpperCase() === 'POST'
    const confirmedRequest = isPriced
      ? await confirmGenerationQuote(url, body, isWanted)
      : { url, data: body }
    void forwardEvents(
      readStream(
        confirmedRequest.url,
        { ...request, body: confirmedRequest.data as string },
        generationFormat,
      ),
      callbacks,
    )
    return true
  } catch (refusal) {
    callSafely(callbacks.onError, refusal)
    return false
  }
}

/**
 * Starts the stream of a short story. Unlike `startGeneration`, this function does not ask the user to confirm a
 * price. `beforeText` runs each time before a piece of the story is passed to `onChunk`.
 */
export function startShortStory(
  url: string,
  request: StreamRequest,
  { onChunk, ...callbacks }: StreamCallbacks,
  beforeText: () => void,
) {
  const forwardChunk = (event: StreamEvent) => {
    if (event.chunk) callSafely(beforeText)
    onChunk?.(event)
  }
  void forwardEvents(readStream(url, request, shortStoryFormat), { ...callbacks, onChunk: forwardChunk })
}
