import { beforeEach, expect, test, vi } from 'vitest'
import { networkText } from '@/api/failure-keywords'
import { confirmGenerationQuote } from '@/api/quote'
import { openStream } from '@/platform/http'
import { startGeneration, startShortStory } from './stream-fetcher'

vi.mock('@/platform/http', () => ({ openStream: vi.fn() }))
vi.mock('@/api/quote', () => ({ confirmGenerationQuote: vi.fn() }))

const network = vi.mocked(openStream)
const quote = vi.mocked(confirmGenerationQuote)
const encoder = new TextEncoder()

interface Reply {
  status?: number
  statusText?: string
  /** Objects are sent as events, and texts as they are. An error breaks the connection. */
  body?: (object | string | Error | Promise<unknown>)[]
}

function answer({ status = 200, statusText = '', body = [] }: Reply) {
  async function* parts() {
    for (const part of body) {
      if (part instanceof Error) throw part
      if (part instanceof Promise) await part
      else yield encoder.encode(typeof part === 'string' ? part : `data: ${JSON.stringify(part)}\n\n`)
    }
  }
  network.mockResolvedValueOnce({ status, statusText, headers: {}, body: parts() })
}

function listener() {
  const log: unknown[] = []
  const callbacks = {
    onChunk: (event: object) => log.push(event),
    onComplete: () => log.push('complete'),
    onError: (reason: any) => log.push(`error: ${reason.message ?? reason}`),
  }
  const ended = () => vi.waitFor(() => expect(String(log.at(-1))).toMatch(/^(complete|error)/))
  return { log, callbacks, ended }
}

const request = { method: 'post', headers: {}, body: '{}' }
const rain = { content: '雨', chunk: '雨' }
const done = { done: true }

beforeEach(() => {
  network.mockReset()
  quote.mockReset().mockImplementation(async (url, data) => ({ url, data }))
})

const lost = new Error('request:fail Network error')
const noWords = '{"code":402,"msg":"字数不足，请购买字包"}'
test.each<[string, Reply, unknown[], unknown[]]>([
  [
    'anything that arrives after its end is ignored, unless the text is a short story',
    { body: [rain, done, rain] },
    [rain, done, 'complete'],
    [rain, done, rain, 'complete'],
  ],
  [
    'the text is finished when the connection closes, even if the service has not said so',
    { body: [rain] },
    [rain, 'complete'],
    [rain, 'complete'],
  ],
  [
    'an error ends the text, and anything that arrives later is ignored',
    { body: [rain, rain, { error: '内容违规' }, rain] },
    [rain, rain, 'error: 内容违规'],
    [rain, rain, 'error: 内容违规'],
  ],
  [
    'a lost connection is reported as a network error',
    { body: [rain, lost] },
    [rain, `error: ${networkText}`],
    [rain, `error: ${networkText}`],
  ],
  [
    'missing credits are reported with the message of the service',
    { status: 402, body: [noWords] },
    ['error: 字数不足，请购买字包'],
    ['error: 字数不足，请购买字包'],
  ],
  [
    'an error page is reported with its HTTP status',
    { status: 500, statusText: 'Server Error', body: ['<h1>'] },
    ['error: HTTP 500: Server Error'],
    ['error: HTTP 500'],
  ],
  [
    'a gateway timeout is reported as a network error, or as HTTP 504 if the text is a short story',
    { status: 504 },
    [`error: ${networkText}`],
    ['error: HTTP 504'],
  ],
  [
    'a reply without a body is reported as an error',
    { status: 204 },
    ['error: 响应没有包含数据流'],
    ['error: 响应没有包含数据流'],
  ],
])('when AI writes a text, %s', async (_, reply, generation, shortStory) => {
  answer(reply)
  const page = listener()
  await startGeneration('/novel', request, page.callbacks)
  await page.ended()
  expect(page.log).toEqual(generation)

  answer(reply)
  const story = listener()
  startShortStory('/story', request, story.callbacks, () => {})
  await story.ended()
  expect(story.log).toEqual(shortStory)
})

test('a request for an AI text is sent with the confirmed price, and not sent if the user declines the price', async () => {
  quote.mockResolvedValueOnce({ url: '/novel?proof', data: '{"quoted":1}' })
  answer({ body: [done] })
  await startGeneration('/novel', request, listener().callbacks)
  expect(network.mock.lastCall![0]).toMatchObject({ url: '/novel?proof', data: '{"quoted":1}' })

  quote.mockRejectedValueOnce(new Error('已取消生成'))
  const { log, callbacks } = listener()
  await startGeneration('/novel', request, callbacks)
  expect(log).toEqual(['error: 已取消生成'])
  expect(network).toHaveBeenCalledOnce()
})

test('if two AI texts are requested, late events of the first do not appear in the second', async () => {
  let goOn!: () => void
  answer({ body: [rain, new Promise<void>((resolve) => (goOn = resolve)), { content: 'late' }] })
  answer({ body: [{ content: 'new' }, done] })
  const [older, newer] = [listener(), listener()]
  await startGeneration('/novel', request, older.callbacks)
  await startGeneration('/novel', request, newer.callbacks)
  await newer.ended()
  goOn()
  await older.ended()
  expect(older.log).toEqual([rain, { content: 'late' }, 'complete'])
  expect(newer.log).toEqual([{ content: 'new' }, done, 'complete'])
})

test('AI writing goes on if the page throws an error while handling an event', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  answer({ body: [rain, rain] })
  const { log, callbacks, ended } = listener()
  const onChunk = vi.fn(() => {
    throw new Error('page')
  })
  await startGeneration('/novel', request, { ...callbacks, onChunk })
  await ended()
  expect(onChunk).toHaveBeenCalledTimes(2)
  expect(log).toEqual(['complete'])
})

test('the waiting animation of a short story ends when the first text arrives, before the page receives that text', async () => {
  answer({ body: [{ ai_evaluation: '好' }, rain] })
  const { log, callbacks, ended } = listener()
  startShortStory('/story', request, callbacks, () => log.push('text'))
  await ended()
  expect(log).toEqual([{ ai_evaluation: '好' }, 'text', rain, 'complete'])
  expect(quote).not.toHaveBeenCalled()
})
