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
  /** Milliseconds. */
  timeout?: number
  /** What the user reads when no reply came. */
  lostText?: string
  /** What the user reads for a status that is no success, unless the service says why. */
  statusText?: (status: number) => string
  /** Hands the lines on at a speed of its own. */
  pace?: (lines: string[]) => AsyncIterable<string>
}

/** A refusal comes as a plain reply in place of a stream. */
const linesIn = ({ data }: HttpReply): string[] =>
  typeof data === 'string' ? data.split('\n') : [`data: ${JSON.stringify(data)}`]

/**
 * A generation that is read once it has been written. It is sent once: the service goes on with a run whose connection
 * has broken, and takes its price for each one that it was sent.
 */
export async function* readGeneration(
  address: string,
  data: object,
  rules: GenerationRules = {},
): AsyncGenerator<StreamEvent, void> {
  const { timeout, lostText = networkText, pace } = rules
  const { statusText = (status) => `HTTP ${status}` } = rules
  const reply = await postPaid(address, data, timeout).catch(() => {
    throw createApiError({ message: lostText, isReplyLost: true })
  })
  if (reply.status !== 200) {
    const message = errorMessageIn(serviceReply(reply)) || statusText(reply.status)
    throw createApiError({ message, response: reply, isReplyLost: !isServiceReply(reply) })
  }
  const lines = linesIn(reply)
  yield* readEvents(pace ? pace(lines) : lines, rules)
}

/** For generations of which a part is of no use. */
export function refuseBroken() {
  throw new StreamFailure('数据解析失败，请稍后重试')
}

export type OnText = (text: string) => void

/** Tells a failure twice: to the callback, and by rejecting. */
export async function reportFailure<T>(onError: OnText | undefined, run: () => Promise<T>): Promise<T> {
  try {
    return await run()
  } catch (failure) {
    onError?.((failure as Error).message)
    throw failure
  }
}
