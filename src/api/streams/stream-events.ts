import { normalizeFields } from '@/platform/reply-fields'
import { parseJson } from '@/platform/json'
import { parseRecord, readableReason } from '../replies'

/** One object of a generation stream. What else it holds depends on the stream. */
export interface StreamEvent {
  /** The next piece of the text. */
  content?: string
  /** Marks the final object, which may carry the results. */
  done?: unknown
  [field: string]: any
}

/** How readers of the one format differ. */
export interface StreamRules {
  /** A data line may begin with blanks and needs none after its colon. */
  loose?: boolean
  /** Nothing is read after an object with `done`. */
  endsAtDone?: boolean
  /** Is told of data that is no JSON, and may throw to end the reading. Left out, such data means nothing. */
  onBroken?: (line: string) => void
}

/** The stream itself says that the generation failed. */
export class StreamFailure extends Error {
  /** `said` are the service's own words, empty when it gave none. */
  constructor(readonly said: string) {
    super(said || '生成失败，请重试')
  }
}

/** The words in which the service tells of a failure. */
export const errorMessageIn = (fields: Record<string, unknown> | null | undefined): string =>
  [fields?.msg, fields?.message, fields?.error].find(
    (text): text is string => Boolean(text) && typeof text === 'string',
  ) ?? ''

/** Beside a text, or of a part that has a name, it is only said of that part: the text is there, and paid for. */
const isRefused = ({ success, type, content }: StreamEvent) => success === false && !type && !content

function checkFailure(event: StreamEvent) {
  const said = errorMessageIn(event)
  const isRefusal = isRefused(event) || (Number(event.code) >= 400 && said)
  if (event.error || isRefusal) throw new StreamFailure(said)
}

/** Of an event "error" without a record. */
const reasonIn = (said: string) => readableReason({ message: parseJson(said) })

function payloadOf(line: string, loose: boolean) {
  // A refusal comes as a plain reply in place of a stream.
  if (line.startsWith('{')) return line
  const text = loose ? line.trimStart() : line
  const prefix = loose ? 'data:' : 'data: '
  return text.startsWith(prefix) ? text.slice(prefix.length).trim() : ''
}

/** A body as lines, each as soon as it is complete. Only the unfinished last one is kept. */
export async function* linesOf(body: AsyncIterable<Uint8Array>): AsyncGenerator<string, void> {
  const decoder = new TextDecoder()
  let last = ''
  for await (const bytes of body) {
    const lines = decoder.decode(bytes, { stream: true }).split('\n')
    lines[0] = last + lines[0]
    last = lines.pop()!
    yield* lines
  }
  // A plain reply need not end its line.
  if (last.startsWith('{')) yield last
}

/** The objects of a stream in their order. Ends with the stream; throws a `StreamFailure` where it reports one. */
export async function* readEvents(
  lines: AsyncIterable<string> | Iterable<string>,
  { loose = false, endsAtDone = false, onBroken }: StreamRules = {},
): AsyncGenerator<StreamEvent, void> {
  let isError = false
  /** What an event "error" has said so far: plain text, or a part of a record. */
  let said = ''
  for await (const line of lines) {
    const isName = line.startsWith('event:')
    const hasEnded = isName || (!line.trim() && reasonIn(said))
    if (said && hasEnded) throw new StreamFailure(reasonIn(said))
    if (isName) isError = line.slice('event:'.length).trim() === 'error'
    const payload = payloadOf(line, loose)
    if (!payload) continue
    if (isError) {
      said = [said, payload].filter(Boolean).join('\n')
      const record = parseRecord(payload) ?? parseRecord(said)
      if (record) throw new StreamFailure(errorMessageIn(record))
      continue
    }
    let event: StreamEvent | null
    try {
      event = normalizeFields(JSON.parse(payload))
    } catch {
      onBroken?.(line)
      continue
    }
    if (!event || typeof event !== 'object') continue
    checkFailure(event)
    yield event
    if (endsAtDone && event.done) return
  }
  if (isError) throw new StreamFailure(reasonIn(said))
}
