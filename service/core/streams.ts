import { Refusal, type OpenCall } from './call.ts'
import { toJson } from './json.ts'

/** A piece of a stream. A record is sent as an event, a string unchanged, and a number is a pause in milliseconds. */
export type StreamPiece = Record<string, unknown> | string | number

const encoder = new TextEncoder()

/**
 * Sends the pieces as a stream. `pieces` is often a generator that also stores the finished text. So it runs to its
 * end even if the connection breaks: the user has paid for the text.
 */
export function streamReply(
  { store, charge, cutAfter = Infinity }: Pick<OpenCall, 'store' | 'charge' | 'cutAfter'>,
  pieces: Iterable<StreamPiece> | AsyncIterable<StreamPiece>,
) {
  let listening = true
  const body = new ReadableStream<Uint8Array>({
    start: (controller) => void write(controller),
    cancel: () => void (listening = false),
  })

  async function write(controller: ReadableStreamDefaultController<Uint8Array>) {
    const send = async (piece: StreamPiece) => {
      if (typeof piece === 'number') return listening ? sleep(piece) : undefined
      const text = typeof piece === 'string' ? piece : `data: ${toJson(piece)}\n\n`
      for (const bytes of cutInsideCharacter(encoder.encode(text))) {
        if (listening) controller.enqueue(bytes)
        if (listening && store.stream.pause) await sleep(store.stream.pause / 2)
      }
    }
    let sent = 0
    let isCut = false
    try {
      for await (const piece of pieces) {
        if (typeof piece !== 'number' && sent++ === cutAfter && listening) {
          listening = false
          isCut = true
        }
        if (isResult(piece)) charge?.()
        await send(piece)
      }
      charge?.()
    } catch (reason) {
      if (!(reason instanceof Refusal)) console.error(reason)
      const error = reason instanceof Error ? reason.message : String(reason)
      await send({ error, code: reason instanceof Refusal ? reason.code : 500 })
    }
    if (isCut) controller.error(new Error('connection cut'))
    if (listening) controller.close()
  }

  return new Response(body, {
    headers: { 'Content-Type': 'text/event-stream; charset=utf-8', 'Cache-Control': 'no-cache' },
  })
}

/** The pause in milliseconds before an AI starts to write. */
export const thinkingPause = ({ store }: Pick<OpenCall, 'store'>) => store.stream.pause * 30

/**
 * Returns true for the event that contains the result. The user is charged before this event is sent, so that the app
 * can read the new balance right afterwards.
 */
const isResult = (piece: StreamPiece) =>
  typeof piece === 'object' && (Boolean(piece.done) || piece.status === 'completed' || piece.type === 'done')

/** Sends a refusal as an event of a stream. The app looks for the reason there, not in the HTTP status. */
export const refusedStream = (call: OpenCall, refusal: Refusal) =>
  streamReply(
    call,
    (function* (): Generator<StreamPiece> {
      throw refusal
    })(),
  )

/**
 * Splits the bytes in two. If possible, the cut is inside a Chinese character, because a network can cut a stream
 * there, too.
 */
function cutInsideCharacter(bytes: Uint8Array) {
  const isInside = (byte: number) => (byte & 0xc0) === 0x80
  const middle = bytes.length >> 1
  const later = bytes.subarray(middle).findIndex(isInside)
  const cut = later < 0 ? bytes.findIndex(isInside) : middle + later
  return cut < 0 ? [bytes] : [bytes.subarray(0, cut), bytes.subarray(cut)]
}

/** Splits a text into the small events in which an AI writes it. */
export function* contentEvents(text: string, step = 12) {
  const characters = [...text]
  for (let i = 0; i < characters.length; i += step) yield { content: characters.slice(i, i + step).join('') }
}

export const sleep = (ms: number) => new Promise<void>((done) => setTimeout(done, ms))
