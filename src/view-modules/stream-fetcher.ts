import { serviceReply, isServiceReply } from '@/api/outcomes'
import { containsAny, networkText, streamNetworkKeywords } from '@/api/failure-keywords'
import { confirmGenerationQuote, type StillWanted } from '@/api/quote'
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
import { parseReply } from '@/platform/reply-fields'

export interface StreamRequest {
  method?: string
  headers?: Record<string, string>
  /** JSON text. */
  body?: string
  isWanted?: StillWanted
}

/** Of one run: the events of another one never reach them. */
export interface StreamCallbacks {
  onChunk?: (event: StreamEvent) => void
  /** The stream has ended; whether it was complete is the page's to say. */
  onComplete?: () => void
  /** A text, or an error whose `message` is one; it `isReplyLost` where the service may go on with the run. */
  onError?: (reason: unknown) => void
}

interface StreamHost extends StreamRules {
  statusText(reply: HttpStream): string
}

async function* read(
  url: string,
  { method, headers, body }: StreamRequest,
  host: StreamHost,
): AsyncGenerator<StreamEvent, void> {
  // A model may think for minutes before its first word.
  const reply = await openStream({ url, method, headers, data: body, timeout: 0 })
  const { status } = reply
  if (status < 200 || status > 299) {
    const data = parseReply(await readText(reply.body).catch(() => ''))
    const response = { status, data }
    const message = errorMessageIn(serviceReply(response)) || host.statusText(reply)
    throw createApiError({ message, response, isReplyLost: !isServiceReply(response) })
  }
  if (status === 204 || status === 205) throw new Error('响应没有包含数据流')
  yield* readEvents(linesOf(reply.body), host)
}

/** What the stream itself says is an answer; a connection that has broken is none. */
function reasonFor(failure: Error) {
  if (failure instanceof StreamFailure) return failure.message
  const { message, response, isReplyLost = true } = failure as Error & Partial<ApiError>
  const isNetwork = containsAny(message.toLowerCase(), streamNetworkKeywords)
  return createApiError({ message: isNetwork ? networkText : message, response, isReplyLost })
}

/** A fault in the page must not end a generation that was paid for. */
function tell<A extends unknown[]>(callback: ((...values: A) => void) | undefined, ...values: A) {
  try {
    callback?.(...values)
  } catch (fault) {
    console.error(fault)
  }
}

/** Tells every event as it arrives and the end exactly once. Nothing stops a run: it goes on when its page is left. */
async function run(events: AsyncIterable<StreamEvent>, { onChunk, onComplete, onError }: StreamCallbacks) {
  try {
    for await (const event of events) tell(onChunk, event)
  } catch (failure) {
    return tell(onError, reasonFor(failure as Error))
  }
  tell(onComplete)
}

const generationHost: StreamHost = {
  endsAtDone: true,
  statusText: ({ status, statusText }) =>
    status === 504 ? networkText : [`HTTP ${status}`, statusText].filter(Boolean).join(': '),
}

const shortStoryHost: StreamHost = { statusText: ({ status }) => `HTTP ${status}` }

/**
 * Asks for the price first where there is one. Resolves with true when the request is on its way, with false when nothing
 * may be sent; how the run ends is told by the callbacks alone.
 */
export async function startGeneration(
  url: string,
  request: StreamRequest,
  callbacks: StreamCallbacks,
): Promise<boolean> {
  const { method = 'GET', body, isWanted } = request
  try {
    const isPriced = method.toUpperCase() === 'POST'
    const sent = isPriced ? await confirmGenerationQuote(url, body, isWanted) : { url, data: body }
    void run(read(sent.url, { ...request, body: sent.data as string }, generationHost), callbacks)
    return true
  } catch (refusal) {
    tell(callbacks.onError, refusal)
    return false
  }
}

/** Asks for no price; the story goes on behind an object with `done`. */
export function startShortStory(
  url: string,
  request: StreamRequest,
  { onChunk, ...callbacks }: StreamCallbacks,
  onText: () => void,
) {
  const showText = (event: StreamEvent) => {
    if (event.chunk) tell(onText)
    onChunk?.(event)
  }
  void run(read(url, request, shortStoryHost), { ...callbacks, onChunk: showText })
}
