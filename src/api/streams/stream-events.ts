import { normalizeFields } from '@/platform/reply-fields'
import { parseJson } from '@/platform/json'
import { parseRecord, readableReason } from '../replies'

/** An event of a stream with which the service sends a text that AI writes. Each stream adds fields of its own. */
export interface StreamEvent {
  /** The next piece of the text. */
  content?: string
  /** Set when the text is complete. The same event may also contain the complete result, such as `full_outline`. */
  done?: unknown
  /**
   * Set by the app, not by the service, if the stream has ended without its last event. The service may still finish
   * the text and charge credits for it.
   */
  isCutOff?: boolean
  [field: string]: any
}

/** Options for streams that differ from the usual format. */
export interface StreamRules {
  /** Also accepts lines with spaces before `data:`, or without a space after it. */
  allowsAnySpacing?: boolean
  /** Stops reading after an event with `done`, even if more lines follow. */
  endsAtDone?: boolean
  /** Called with a line that is not valid JSON. It may throw to stop reading. Without it, such lines are skipped. */
  onInvalidLine?: (line: string) => void
}

/**
 * Thrown if the stream reports that the generation has failed, or if a part that is needed cannot be read. A lost
 * connection causes a different error.
 */
export class StreamFailure extends Error {
  /** `serviceMessage` is the reason that the service gives; it is empty if there is none. */
  constructor(readonly serviceMessage: string) {
    super(serviceMessage || '生成失败，请重试')
  }
}

/** Returns the error message, which the service sends in `msg`, `message` or `error`. */
export const errorMessageIn = (fields: Record<string, unknown> | null | undefined): string =>
  [fields?.msg, fields?.message, fields?.error].find(
    (text): text is string => Boolean(text) && typeof text === 'string',
  ) ?? ''

/**
 * Whether the service has refused to write the text. An event with `success: false` is no refusal if it has a `type`
 * or `content`: AI has then written the text, and only a later step has failed, such as its analysis. The user has
 * paid for the text and keeps it.
 */
const isRunRefused = ({ success, type, content }: StreamEvent) => success === false && !type && !content

function throwIfFailed(event: StreamEvent) {
  const message = errorMessageIn(event)
  const isRefusal = isRunRefused(event) || (Number(event.code) >= 400 && message)
  if (event.error || isRefusal) throw new StreamFailure(message)
}

/**
 * Reads an `error` event that contains plain text instead of a record. Returns an empty string if the text is not
 * meant for users.
 */
const plainErrorText = (text: string) => readableReason({ message: parseJson(text) })

function payloadOf(line: string, allowsAnySpacing: boolean) {
  // Instead of a stream, the service may send a refusal as a JSON record.
  if (line.startsWith('{')) return line
  const text = allowsAnySpacing ? line.trimStart() : line
  const prefix = allowsAnySpacing ? 'data:' : 'data: '
  return text.startsWith(prefix) ? text.slice(prefix.length).trim() : ''
}

/** Yields each line of a body as soon as it is complete. Only the unfinished line is kept in memory. */
export async function* linesOf(body: AsyncIterable<Uint8Array>): AsyncGenerator<string, void> {
  const decoder = new TextDecoder()
  let unfinishedLine = ''
  for await (const bytes of body) {
    const lines = decoder.decode(bytes, { stream: true }).split('\n')
    lines[0] = unfinishedLine + lines[0]
    unfinishedLine = lines.pop()!
    yield* lines
  }
  // If the last line is unfinished, the connection broke inside an event, and the line is dropped. Only a refusal may
  // end without a line break: it is a JSON record instead of an event.
  if (unfinishedLine.startsWith('{')) yield unfinishedLine
}

/** Yields the events of a stream in their order. Throws a `StreamFailure` if the stream reports an error. */
export async function* readEvents(
  lines: AsyncIterable<string> | Iterable<string>,
  { allowsAnySpacing = false, endsAtDone = false, onInvalidLine }: StreamRules = {},
): AsyncGenerator<StreamEvent, void> {
  let isErrorEvent = false
  /** The text of an `error` event so far. If the text is a JSON record, it may be spread over several lines. */
  let errorText = ''
  for await (const line of lines) {
    const isEventLine = line.startsWith('event:')
    const isErrorComplete = isEventLine || (!line.trim() && plainErrorText(errorText))
    if (errorText && isErrorComplete) throw new StreamFailure(plainErrorText(errorText))
    if (isEventLine) isErrorEvent = line.slice('event:'.length).trim() === 'error'
    const payload = payloadOf(line, allowsAnySpacing)
    if (!payload) continue
    if (isErrorEvent) {
      errorText = [errorText, payload].filter(Boolean).join('\n')
      const record = parseRecord(payload) ?? parseRecord(errorText)
      if (record) throw new StreamFailure(errorMessageIn(record))
      continue
    }
    let event: StreamEvent | null
    try {
      event = normalizeFields(JSON.parse(payload))
    } catch {
      onInvalidLine?.(line)
      continue
    }
    if (!event || typeof event !== 'object') continue
    throwIfFailed(event)
    yield event
    if (endsAtDone && event.done) return
  }
  if (isErrorEvent) throw new StreamFailure(plainErrorText(errorText))
}
