import { expect, test } from 'vitest'
import { linesOf, readEvents, type StreamRules } from './stream-events'

/** Cuts the text into pieces of `size` bytes. This also cuts characters in two. */
async function* sent(text: string, size: number) {
  const bytes = new TextEncoder().encode(text)
  for (let start = 0; start < bytes.length; start += size) yield bytes.subarray(start, start + size)
}

async function read(text: string, rules: StreamRules, size: number) {
  const events: unknown[] = []
  try {
    for await (const event of readEvents(linesOf(sent(text, size)), rules)) events.push(event)
  } catch (failure) {
    events.push((failure as Error).message)
  }
  return events
}

const rain = { content: '雨夜🌧' }
const data = (event: object) => `data: ${JSON.stringify(event)}\n\n`

test.each<[string, string, unknown[], StreamRules?]>([
  [
    'several events are returned in their order',
    data(rain) + data({ content: '。' }),
    [rain, { content: '。' }],
  ],
  [
    'lines may end with a carriage return',
    'event: text\r\ndata: {"content":"雨"}\r\n\r\n',
    [{ content: '雨' }],
  ],
  [
    'lines that carry no data in the usual form are skipped',
    `: hello\n\ndata:{"a":1}\n data: {"a":1}\ndata: \ndata: null\n${data(rain)}`,
    [rain],
  ],
  ['an unfinished last line is ignored', `${data(rain)}data: {"done":true}`, [rain]],
  ['a refusal instead of a stream becomes an error', '{"code":402,"msg":"字数不足"}', ['字数不足']],
  ['a refusal that ends with a line break becomes an error', '{"code":402,"msg":"字数不足"}\n', ['字数不足']],
  ['a refusal without a code becomes an error', '{"success":false,"msg":"本章正在审核"}', ['本章正在审核']],
  [
    'if the analysis of a new chapter fails, the text of the chapter still arrives',
    data({ type: 'intelligence', success: false }) + data({ done: 1, success: false, ...rain }),
    [
      { type: 'intelligence', success: false },
      { done: 1, success: false, ...rain },
    ],
  ],
  ['invalid JSON is skipped', `data: [DONE]\ndata: {"content":\n${data(rain)}`, [rain]],
  [
    'with `endsAtDone`, everything after the message that AI is done is ignored',
    data(rain) + data({ done: 1 }) + data(rain),
    [rain, { done: 1 }],
    { endsAtDone: true },
  ],
  [
    'without `endsAtDone`, text after the message that AI is done is returned, too',
    data({ done: 1 }) + data(rain),
    [{ done: 1 }, rain],
  ],
  [
    'with `allowsAnySpacing`, the space after "data:" may be missing',
    ' data:{"type":"content"}\n',
    [{ type: 'content' }],
    { allowsAnySpacing: true },
  ],
  [
    'an error after two pieces of text ends the stream',
    data(rain) + data(rain) + data({ error: '超时' }) + data(rain),
    [rain, rain, '超时'],
  ],
  [
    'an error event gets a general message if its JSON contains no error message',
    'event: error\n\ndata: oops\ndata: {"content":"雨"}\n',
    ['生成失败，请重试'],
  ],
  [
    'an error event in plain text becomes an error with this text',
    'event: error\ndata: 服务繁忙，\ndata: 请稍后\n\n',
    ['服务繁忙，\n请稍后'],
  ],
  [
    'an error event with a JSON string becomes an error with its text',
    `event: error\ndata: "\\u8d85\\u65f6"\n\n${data(rain)}`,
    ['超时'],
  ],
  [
    'an error event with a technical text gets a general message',
    'event: error\ndata: upstream closed\n\n',
    ['生成失败，请重试'],
  ],
  [
    'an error event without a text gets a general message',
    `${data(rain)}event: error\n`,
    [rain, '生成失败，请重试'],
  ],
  [
    'the message of an error event is found even if its JSON is spread over several lines',
    'event: error\ndata: {\ndata:   "code": 402,\ndata:   "msg": "字数不足"\ndata: }\n\n',
    ['字数不足'],
  ],
  [
    'an error event without data is ignored if another event follows',
    'event: error\nevent: text\ndata: {"content":"雨"}\n',
    [{ content: '雨' }],
  ],
  [
    'an error code that is sent as text becomes an error',
    data({ code: '403', msg: '会员已过期' }),
    ['会员已过期'],
  ],
  [
    'an event with an error code, but without an error message, does not count as an error',
    data({ code: 500 }),
    [{ code: 500 }],
  ],
])('reading a stream from the service: %s', async (_, text, events, rules = {}) => {
  for (const size of [1, 7, 10_000]) expect(await read(text, rules, size)).toEqual(events)
})

test('each event of a stream is delivered before the next part is read, and the stream is closed when reading stops', async () => {
  const log: string[] = []
  async function* body() {
    try {
      for (const event of [rain, { done: true }, rain]) {
        log.push('sent')
        yield new TextEncoder().encode(data(event))
      }
    } finally {
      log.push('closed')
    }
  }
  for await (const { done } of readEvents(linesOf(body()), { endsAtDone: true }))
    log.push(done ? 'done' : 'text')
  expect(log).toEqual(['sent', 'text', 'sent', 'done', 'closed'])
})

test('a long line of a stream that arrives in many small parts is read quickly', async () => {
  const content = 'x'.repeat(2_000_000)
  expect(await read(data({ content }), {}, 50)).toEqual([{ content }])
})
