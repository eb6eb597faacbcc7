import { mayBeCharged } from '@/api/outcomes'
import { incompleteText, maybeChargedText, networkText } from '@/api/failure-keywords'
import type { ApiError } from '@/api/records/reply'
import { isHttpStatusText } from '@/api/replies'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { PaidRequest } from '@/composables/create-paid-request'
import type { StreamCallbacks } from './stream-fetcher'

/** How a run ended: with the service's final event, or with a text that says why not. */
type StreamOutcome = { done: StreamEvent } | { failure: string; isReplyLost?: boolean }

interface RunOptions {
  /** What is paid for: it hears of the end, and says what its author reads where a stream breaks off. */
  paidRequest?: PaidRequest
  /** Milliseconds without an event after which nobody waits any longer. */
  maxSilenceMs?: number
  /** Told of each event before its text is drawn: some streams know more than their text. */
  onEvent?: (event: StreamEvent) => void
  /** Which events bring text, where others have a content as well. */
  isText?: (event: StreamEvent) => boolean
}

/** A phone that wakes up finds its clock ahead of the stream: what has arrived meanwhile is read first. */
const lastChance = 5000
/** Pieces reach the screen together, so that a fast stream leaves the page time to answer taps. */
const drawEvery = 60

/** A bare status tells an author nothing, unless it leads to a login or a membership. */
const saysNothing = (text: string) => isHttpStatusText(text) && !/40[13]/.test(text)

function textOf(reason: any): string {
  const text = typeof reason === 'string' ? reason : reason?.error || reason?.message || reason?.msg
  return text && saysNothing(text) ? networkText : text || incompleteText
}

const isError = ({ error, code, type }: StreamEvent) =>
  Boolean(error) || Number(code) >= 400 || type === 'error'
const isFinal = ({ done, type }: StreamEvent) => Boolean(done) || type === 'done'
const hasText = ({ content }: StreamEvent) => typeof content === 'string' && content !== ''

/**
 * One paid run of a text stream. It has exactly one outcome; whatever arrives after it is dropped. `start` resolves
 * when the request is on its way: an author may take their time over the price. A text that `isWhole` takes the place of
 * all that came before it.
 */
export function runStream(
  start: (callbacks: StreamCallbacks) => Promise<unknown> | void,
  onText: (piece: string, isWhole: boolean) => void,
  { paidRequest, maxSilenceMs = 300_000, onEvent, isText = () => true }: RunOptions = {},
): Promise<StreamOutcome> {
  return new Promise((resolve) => {
    let ended = false
    let waiting = { text: '', isWhole: false }
    let drawing: ReturnType<typeof setTimeout> | undefined
    let silence: ReturnType<typeof setTimeout> | undefined

    const draw = () => {
      clearTimeout(drawing)
      drawing = undefined
      const { text, isWhole } = waiting
      waiting = { text: '', isWhole: false }
      if (text) onText(text, isWhole)
    }
    const take = (text: string, isWhole: boolean) => {
      if (isWhole && !waiting.isWhole) draw()
      waiting = isWhole ? { text, isWhole } : { ...waiting, text: waiting.text + text }
      drawing ??= setTimeout(draw, drawEvery)
    }
    const end = (outcome: StreamOutcome) => {
      if (ended) return
      ended = true
      clearTimeout(silence)
      draw()
      resolve(outcome)
    }
    const finish = (event: StreamEvent) => {
      paidRequest?.markReplied(true)
      end({ done: event })
    }
    const fail = (reason?: unknown) => {
      // A service that has failed may have written it before.
      if (!(reason instanceof Error && mayBeCharged(reason as ApiError & Error)))
        paidRequest?.markReplied(false)
      end({ failure: textOf(reason) })
    }
    /** The service may have written it all the same. */
    const breakOff = (reason?: unknown) =>
      end({ failure: paidRequest?.isPending() ? maybeChargedText : textOf(reason), isReplyLost: true })
    const listen = () => {
      clearTimeout(silence)
      if (!ended)
        silence = setTimeout(() => (silence = setTimeout(breakOff, lastChance)), maxSilenceMs - lastChance)
    }

    Promise.resolve(
      start({
        onChunk(event) {
          if (!ended) {
            listen()
            onEvent?.(event)
          }
          // Also of a run that nobody waits for any more.
          if (isError(event)) fail(event.error || event.msg || event.message)
          else if (isFinal(event)) finish(event)
          else if (!ended && isText(event) && hasText(event))
            take(event.content!, event.type === 'content_snapshot')
        },
        onComplete: () => fail(),
        onError: (reason) => ((reason as ApiError)?.isReplyLost ? breakOff : fail)(reason),
      }),
    ).then(listen, fail)
  })
}
