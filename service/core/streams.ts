import { Refusal, type OpenCall } from './call.ts'
import { toJson } from './json.ts'

/** An event of a stream: a record for a data line, text as it stands, a number for a wait in ms. */
export type StreamPiece = Record<string, unknown> | string | number

const encoder = new TextEncoder()

/**
 * A generation stream. What `pieces` does on the way happens also when nobody listens any more: a run that was paid
 * for ends on the service, whatever becomes of the connection.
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

/** The wait before the first words of a model. */
export const thinking = ({ store }: Pick<OpenCall, 'store'>) => store.stream.pause * 30

/** Whoever has read the result finds the balance changed. */
const isResult = (piece: StreamPiece) =>
  typeof piece === 'object' && (Boolean(piece.done) || piece.status === 'completed' || piece.type === 'done')

/** A stream that says no: its readers look for the reason there and not in a status. */
export const refusedStream = (call: OpenCall, refusal: Refusal) =>
  streamReply(
    call,
    (function* (): Generator<StreamPiece> {
      throw refusal
    })(),
  )

/** Two parts, the first of which ends within a character when the text has one of several bytes. */
function cutInsideCharacter(bytes: Uint8Array) {
  const isInside = (byte: number) => (byte & 0xc0) === 0x80
  const middle = bytes.length >> 1
  const later = bytes.subarray(middle).findIndex(isInside)
  const cut = later < 0 ? bytes.findIndex(isInside) : middle + later
  return cut < 0 ? [bytes] : [bytes.subarray(0, cut), bytes.subarray(cut)]
}

/** Text in the small steps in which a model writes it. */
export function* written(text: string, step = 12) {
  const characters = [...text]
  for (let i = 0; i < characters.length; i += step) yield { content: characters.slice(i, i + step).join('') }
}

export const sleep = (ms: number) => new Promise<void>((done) => setTimeout(done, ms))
