import { incompleteText } from '@/api/failure-words'
import type { StreamEvent } from '@/api/streams/stream-events'
import type { StreamCallbacks } from './stream-fetcher'

/** How a run ended: with the service's final event, or with a text that says why not. */
type StreamOutcome = { done: StreamEvent } | { failure: string }

const longestSilence = 295_000
/** A phone that wakes up finds its clock ahead of the stream: what has arrived meanwhile is read first. */
const lastChance = 5000
/** Pieces reach the screen together, so that a fast stream leaves the page time to answer taps. */
const drawEvery = 60

const textOf = (reason: any): string =>
  (typeof reason === 'string' ? reason : reason?.error || reason?.message || reason?.msg) || incompleteText

const isError = (event: StreamEvent) => Boolean(event.error) || Number(event.code) >= 400

/**
 * One paid run of a text stream. It has exactly one outcome; whatever arrives after it is dropped. `start` resolves
 * when the request is on its way: an author may take their time over the price.
 */
export function runStream(
  start: (callbacks: StreamCallbacks) => Promise<unknown> | void,
  onText: (piece: string) => void,
): Promise<StreamOutcome> {
  return new Promise((resolve) => {
    let ended = false
    let waiting = ''
    let drawing: ReturnType<typeof setTimeout> | undefined
    let silence: ReturnType<typeof setTimeout> | undefined

    const draw = () => {
      drawing = undefined
      const piece = waiting
      waiting = ''
      if (piece) onText(piece)
    }
    const end = (outcome: StreamOutcome) => {
      if (ended) return
      ended = true
      clearTimeout(silence)
      clearTimeout(drawing)
      draw()
      resolve(outcome)
    }
    const fail = (reason?: unknown) => end({ failure: textOf(reason) })
    const listen = () => {
      clearTimeout(silence)
      if (!ended) silence = setTimeout(() => (silence = setTimeout(fail, lastChance)), longestSilence)
    }

    Promise.resolve(
      start({
        onChunk(event) {
          if (ended) return
          listen()
          if (isError(event)) fail(event.error || event.msg || event.message)
          else if (event.done) end({ done: event })
          else if (typeof event.content === 'string' && event.content) {
            waiting += event.content
            drawing ??= setTimeout(draw, drawEvery)
          }
        },
        onComplete: () => fail(),
        onError: fail,
      }),
    ).then(listen, fail)
  })
}
