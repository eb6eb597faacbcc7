import { request, type HttpReply } from '@/platform/http'
import { withAutoRetry } from '../auto-retry'
import { freeRetryText } from '../failure-words'
import { loginHeader } from '../login-header'
import { API_BASE } from '../origin'
import { readEvents, saidIn, StreamFailure, type StreamEvent, type StreamRules } from './stream-events'

interface GenerationRules extends StreamRules {
  /** Sends again when no reply came: twice, 3 s apart. */
  retry?: boolean
  /** Milliseconds. */
  timeout?: number
  /** What the user reads when no reply came. */
  lostText?: string
  /** What the user reads for a status that is no success, unless the service says why. */
  statusText?: (status: number) => string
  /** Hands the lines on at a speed of its own. */
  pace?: (lines: string[]) => AsyncIterable<string>
}

const send = (address: string, data: object, timeout?: number) => () =>
  request({ url: `${API_BASE}/${address}`, method: 'POST', headers: loginHeader(), data, timeout })

/** A refusal comes as a plain reply in place of a stream. */
const linesIn = ({ data }: HttpReply): string[] =>
  typeof data === 'string' ? data.split('\n') : [`data: ${JSON.stringify(data)}`]

/** A generation that is read once it has been written: what arrived is whole, or it is asked for again. */
export async function* readGeneration(
  address: string,
  data: object,
  rules: GenerationRules = {},
): AsyncGenerator<StreamEvent, void> {
  const { retry, timeout, lostText = freeRetryText, statusText = (status) => `HTTP ${status}`, pace } = rules
  const call = send(address, data, timeout)
  const reply = await (retry ? withAutoRetry(call) : call()).catch(() => {
    throw new Error(lostText)
  })
  if (reply.status !== 200) throw new Error(saidIn(reply.data) || statusText(reply.status))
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
