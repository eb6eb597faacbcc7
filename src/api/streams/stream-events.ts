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
export const saidIn = (fields: Record<string, unknown> | null | undefined): string =>
  [fields?.msg, fields?.message, fields?.error].find(
    (text): text is string => Boolean(text) && typeof text === 'string',
  ) ?? ''

function checkFailure(event: StreamEvent, name: string) {
  const said = saidIn(event)
  if (name === 'error' || event.error || (Number(event.code) >= 400 && said)) throw new StreamFailure(said)
}

function payloadOf(line: string, loose: boolean) {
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
  // A refusal comes as a plain reply in place of a stream.
  if (last.startsWith('{')) yield `data: ${last}`
}

/** The objects of a stream in their order. Ends with the stream; throws a `StreamFailure` where it reports one. */
export async function* readEvents(
  lines: AsyncIterable<string> | Iterable<string>,
  { loose = false, endsAtDone = false, onBroken }: StreamRules = {},
): AsyncGenerator<StreamEvent, void> {
  let name = ''
  for await (const line of lines) {
    if (line.startsWith('event:')) name = line.slice('event:'.length).trim()
    const payload = payloadOf(line, loose)
    if (!payload) continue
    let event: StreamEvent | null
    try {
      event = JSON.parse(payload)
    } catch {
      onBroken?.(line)
      continue
    }
    if (!event || typeof event !== 'object') continue
    checkFailure(event, name)
    name = ''
    yield event
    if (endsAtDone && event.done) return
  }
}
