import { mayBeCharged } from '@/api/outcomes'
import { incompleteResultText, maybeChargedText, networkText } from '@/api/failure-keywords'
import type { ApiError } from '@/api/records/reply'
import { isHttpStatusText } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'
import type { StreamCallbacks } from './stream-fetcher'

/** How a text stream ended: with the final event of the service, or with a text that tells the user why it failed. */
type StreamOutcome = { finalEvent: StreamEvent } | { failure: string; isReplyLost?: boolean }

interface RunOptions {
  /**
   * The paid request that starts the stream. If the stream breaks off, the service may still charge credits. So the
   * request stays pending, which means that its outcome is unknown, and the user is told that credits may have been
   * charged.
   */
  paidRequest?: PaidRequest
  /** The stream fails if no event arrives for this time. */
  maxSilenceMs?: number
  /** Receives each event before its text is shown, for streams that send more than text. */
  onEvent?: (event: StreamEvent) => void
  /**
   * Whether an event contains a piece of the text that AI writes. By default, every event with a `content` counts as
   * text. Pass this function if the stream also sends other data in `content`.
   */
  isText?: (event: StreamEvent) => boolean
}

/**
 * While a phone sleeps, the app cannot read new events, but the time limit goes on. When the phone wakes up, the app
 * has this much time to read the events before the stream counts as failed.
 */
const wakeUpMs = 5000
/**
 * Text is shown at this interval rather than piece by piece, so that the page can react to taps during a fast stream.
 */
const flushIntervalMs = 60

/**
 * Whether an error text is only an HTTP status, which tells users nothing. Returns false for 401 and 403: pages look
 * for these numbers in the text, and then offer a membership.
 */
const isBareStatus = (text: string) => isHttpStatusText(text) && !/40[13]/.test(text)

function failureText(reason: any): string {
  const text = typeof reason === 'string' ? reason : reason?.error || reason?.message || reason?.msg
  return text && isBareStatus(text) ? networkText : text || incompleteResultText
}

const isError = ({ error, code, type }: StreamEvent) =>
  Boolean(error) || Number(code) >= 400 || type === 'error'
const isFinal = ({ done, type }: StreamEvent) => Boolean(done) || type === 'done'
const hasText = ({ content }: StreamEvent) => typeof content === 'string' && content !== ''

/**
 * Runs a text stream. Resolves when the stream has ended or failed, and ignores text that arrives later.
 *
 * `start` may ask the user to agree to the price, and then sends the request. The time limit begins when `start` has
 * resolved, so that the user can take any time to decide. `onText` receives the text in pieces. A piece with
 * `isWhole` replaces all text before it.
 */
export function runStream(
  start: (callbacks: StreamCallbacks) => Promise<unknown> | void,
  onText: (piece: string, isWhole: boolean) => void,
  { paidRequest, maxSilenceMs = 300_000, onEvent, isText = () => true }: RunOptions = {},
): Promise<StreamOutcome> {
  return new Promise((resolve) => {
    let ended = false
    let buffer = { text: '', isWhole: false }
    let flushTimer: ReturnType<typeof setTimeout> | undefined
    let silenceTimer: ReturnType<typeof setTimeout> | undefined

    const flushText = () => {
      clearTimeout(flushTimer)
      flushTimer = undefined
      const { text, isWhole } = buffer
      buffer = { text: '', isWhole: false }
      if (text) onText(text, isWhole)
    }
    const addText = (text: string, isWhole: boolean) => {
      if (isWhole && !buffer.isWhole) flushText()
      buffer = isWhole ? { text, isWhole } : { ...buffer, text: buffer.text + text }
      flushTimer ??= setTimeout(flushText, flushIntervalMs)
    }
    const end = (outcome: StreamOutcome) => {
      if (ended) return
      ended = true
      clearTimeout(silenceTimer)
      flushText()
      resolve(outcome)
    }
    const succeed = (event: StreamEvent) => {
      if (!event.isCutOff) paidRequest?.markReplied(true)
      end({ finalEvent: event })
    }
    const fail = (reason?: unknown) => {
      // The service may have written and charged the text before the error. The request then stays pending.
      if (!(reason instanceof Error && mayBeCharged(reason as ApiError & Error)))
        paidRequest?.markReplied(false)
      end({ failure: failureText(reason) })
    }
    /** The stream has broken off. The service may still finish the text and charge credits for it. */
    const failWithoutReply = (reason?: unknown) =>
      end({ failure: paidRequest?.isPending() ? maybeChargedText : failureText(reason), isReplyLost: true })
    const restartSilenceTimer = () => {
      clearTimeout(silenceTimer)
      if (!ended)
        silenceTimer = setTimeout(
          () => (silenceTimer = setTimeout(failWithoutReply, wakeUpMs)),
          maxSilenceMs - wakeUpMs,
        )
    }

    Promise.resolve(
      start({
        onChunk(event) {
          if (!ended) {
            restartSilenceTimer()
            onEvent?.(event)
          }
          // After a long silence, the stream counts as failed and no more text is shown. The service may still send
          // its final event later. This event is handled even then, because it says whether the paid request was
          // successful.
          if (isError(event)) fail(event.error || event.msg || event.message)
          else if (isFinal(event)) succeed(event)
          else if (!ended && isText(event) && hasText(event))
            addText(event.content!, event.type === 'content_snapshot')
        },
        // The connection was closed before the final event, perhaps by a proxy. The service may still finish the text
        // and charge credits for it, so the paid request stays pending.
        onComplete: () => end({ failure: incompleteResultText }),
        onError: (reason) => ((reason as ApiError)?.isReplyLost ? failWithoutReply : fail)(reason),
      }),
    ).then(restartSilenceTimer, fail)
  })
}
