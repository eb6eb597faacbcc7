import type { HttpReply } from '@/platform/http'
import { serviceReply, isServiceReply } from '../outcomes'
import { networkText } from '../failure-keywords'
import { postPaid } from '../paid-request'
import { createApiError } from '../request-client'
import {
  readEvents,
  errorMessageIn,
  StreamFailure,
  type StreamEvent,
  type StreamRules,
} from './stream-events'

interface GenerationRules extends StreamRules {
  /** In milliseconds. */
  timeout?: number
  noReplyText?: string
  /** Returns the error message for a failed HTTP status. Only used if the service gives no reason. */
  describeStatus?: (status: number) => string
  /** Passes the lines on with pauses, so that the text appears on the screen piece by piece. */
  pace?: (lines: string[]) => AsyncIterable<string>
}

/** Instead of a stream, the service may send a refusal as a JSON record. It is treated as a stream with one line. */
const linesIn = ({ data }: HttpReply): string[] =>
  typeof data === 'string' ? data.split('\n') : [`data: ${JSON.stringify(data)}`]

/**
 * Sends a request that generates a text, waits for the complete reply and yields its events.
 *
 * The request is never retried automatically: if the connection breaks, the service goes on writing, and it charges
 * the user for each request.
 */
export async function* readGeneration(
  address: string,
  data: object,
  rules: GenerationRules = {},
): AsyncGenerator<StreamEvent, void> {
  const { timeout, noReplyText = networkText, pace } = rules
  const { describeStatus = (status) => `HTTP ${status}` } = rules
  const reply = await postPaid(address, data, timeout).catch(() => {
    throw createApiError({ message: noReplyText, isReplyLost: true })
  })
  if (reply.status !== 200) {
    const message = errorMessageIn(serviceReply(reply)) || describeStatus(reply.status)
    throw createApiError({ message, response: reply, isReplyLost: !isServiceReply(reply) })
  }
  const lines = linesIn(reply)
  yield* readEvents(pace ? pace(lines) : lines, rules)
}

/** Stops a generation with an error. Used if the result is useless because a part of it could not be read. */
export function throwParseError() {
  throw new StreamFailure('数据解析失败，请稍后重试')
}

export type TextCallback = (text: string) => void

/** Runs a generation. If it fails, `onError` gets the error message, and the returned promise rejects as well. */
export async function withErrorCallback<T>(
  onError: TextCallback | undefined,
  run: () => Promise<T>,
): Promise<T> {
  try {
    return await run()
  } catch (failure) {
    onError?.((failure as Error).message)
    throw failure
  }
}
