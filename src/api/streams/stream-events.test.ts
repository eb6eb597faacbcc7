import { expect, test } from 'vitest'
import { linesOf, readEvents, type StreamRules } from './stream-events'

/** The text in pieces of so many bytes, which cuts characters. */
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
  ['several events', data(rain) + data({ content: '。' }), [rain, { content: '。' }]],
  ['carriage returns', 'event: text\r\ndata: {"content":"雨"}\r\n\r\n', [{ content: '雨' }]],
  [
    'lines that mean nothing',
    `: hello\n\ndata:{"a":1}\n data: {"a":1}\ndata: \ndata: null\n${data(rain)}`,
    [rain],
  ],
  ['no line feed at the end', `${data(rain)}data: {"done":true}`, [rain]],
  ['a refusal in place of a stream', '{"code":402,"msg":"字数不足"}', ['字数不足']],
  ['one that ends its line', '{"code":402,"msg":"字数不足"}\n', ['字数不足']],
  ['one without a code', '{"success":false,"msg":"本章正在审核"}', ['本章正在审核']],
  [
    'a part that has failed beside the text',
    data({ type: 'intelligence', success: false }) + data({ done: 1, success: false, ...rain }),
    [
      { type: 'intelligence', success: false },
      { done: 1, success: false, ...rain },
    ],
  ],
  ['broken data', `data: [DONE]\ndata: {"content":\n${data(rain)}`, [rain]],
  ['a final object', data(rain) + data({ done: 1 }) + data(rain), [rain, { done: 1 }], { endsAtDone: true }],
  ['more behind a final object', data({ done: 1 }) + data(rain), [{ done: 1 }, rain]],
  ['no blanks needed', ' data:{"type":"content"}\n', [{ type: 'content' }], { loose: true }],
  [
    'an error after two pieces',
    data(rain) + data(rain) + data({ error: '超时' }) + data(rain),
    [rain, rain, '超时'],
  ],
  ['a named error', 'event: error\n\ndata: oops\ndata: {"content":"雨"}\n', ['生成失败，请重试']],
  ['a named error in plain text', 'event: error\ndata: 服务繁忙，\ndata: 请稍后\n\n', ['服务繁忙，\n请稍后']],
  ['a quoted one', `event: error\ndata: "\\u8d85\\u65f6"\n\n${data(rain)}`, ['超时']],
  ['one that is no text for users', 'event: error\ndata: upstream closed\n\n', ['生成失败，请重试']],
  ['one that says nothing', `${data(rain)}event: error\n`, [rain, '生成失败，请重试']],
  [
    'one whose record has several lines',
    'event: error\ndata: {\ndata:   "code": 402,\ndata:   "msg": "字数不足"\ndata: }\n\n',
    ['字数不足'],
  ],
  ['another name in between', 'event: error\nevent: text\ndata: {"content":"雨"}\n', [{ content: '雨' }]],
  ['a code as text', data({ code: '403', msg: '会员已过期' }), ['会员已过期']],
  ['a code without words', data({ code: 500 }), [{ code: 500 }]],
])('%s', async (_, text, events, rules = {}) => {
  for (const size of [1, 7, 10_000]) expect(await read(text, rules, size)).toEqual(events)
})

test('an event is told before the next part of the body is read, and the reading stops with its reader', async () => {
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

test('a long line that comes in small parts is read in passing', async () => {
  const content = 'x'.repeat(2_000_000)
  expect(await read(data({ content }), {}, 50)).toEqual([{ content }])
})
