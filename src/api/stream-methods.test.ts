import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { request } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { networkText, interruptedText } from './failure-keywords'
import { streamMethods } from './stream-methods'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

const network = vi.mocked(request)
const broken = '数据解析失败，请稍后重试'
const lines = (...events: (object | string)[]) =>
  events.map((event) => `data: ${typeof event === 'string' ? event : JSON.stringify(event)}\n`).join('')
const reply = (data: unknown, status = 200) => ({ status, headers: {}, data })

let log: unknown[]
const tell =
  (name: string) =>
  (...values: any[]) =>
    void log.push([name, ...values])

/** Lets the waits pass and notes how the call ended, and when. */
async function settle(call: Promise<unknown>) {
  const start = Date.now()
  const note = (outcome: string) => log.push(outcome, Date.now() - start)
  call.then(
    () => note('resolved'),
    (failure) => note(`rejected: ${failure.message}`),
  )
  await vi.runAllTimersAsync()
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  network.mockReset()
  log = []
})
afterEach(() => void vi.useRealTimers())

test('a title grows piece by piece', async () => {
  setStorage('token', 'abc')
  network.mockResolvedValue(reply(lines({ content: '雨' }, { content: '夜' }, 'oops', { done: true })))
  const start = Date.now()
  const onContent = (text: string) => log.push([text, Date.now() - start])
  await settle(streamMethods.generateTitleStream({ idea: '渡口' }, onContent, tell('done')))
  expect(log).toEqual([['雨', 0], ['夜', 50], ['done'], 'resolved', 200])
  expect(network.mock.lastCall![0]).toMatchObject({
    data: { idea: '渡口' },
    headers: { Authorization: 'Bearer abc' },
  })
})

const template = { template: { id: 3 }, template_data: { 主角: '林晚' } }
const choice = { ...template, template_fields: undefined }
test.each<[string, ReturnType<typeof reply>, unknown[]]>([
  [
    'a template',
    reply(lines(template, { done: true }, '!')),
    [['template', choice], ['done'], 'resolved', 0],
  ],
  ['no final object', reply(lines(template)), [['template', choice], 'resolved', 0]],
  ['broken data', reply(lines('[DONE]')), [['error', broken], `rejected: ${broken}`, 0]],
  ['an error', reply(lines({ error: '敏感信息' })), [['error', '敏感信息'], 'rejected: 敏感信息', 0]],
  ['a refusal', reply({ code: 402, msg: '字数不足' }), [['error', '字数不足'], 'rejected: 字数不足', 0]],
  ['a refusal by status', reply({ msg: '字数不足' }, 402), [['error', '字数不足'], 'rejected: 字数不足', 0]],
  ['an error page', reply('<h1>', 502), [['error', 'HTTP 502'], 'rejected: HTTP 502', 0]],
])('choosing a template: %s', async (_, answer, expected) => {
  network.mockResolvedValue(answer)
  await settle(streamMethods.autoSelectTemplateStream({}, tell('template'), tell('done'), tell('error')))
  expect(log).toEqual(expected)
})

test('a run whose connection is lost is told once, and not sent again', async () => {
  network.mockRejectedValue(new Error('request:fail timeout'))
  await settle(streamMethods.generateTemplateStream({}, tell('template'), tell('done'), tell('error')))
  expect(network.mock.calls).toEqual([[expect.objectContaining({ timeout: 300_000 })]])
  expect(log).toEqual([['error', networkText], `rejected: ${networkText}`, 0])
})

const chapter = { chapter_num: '1', chapter_title: '雨夜' }
const rain = { content: '雨' }
const final = { done: true, content: '雨夜', word_count: 2 }
const findings = [
  { status: 'no_config', differences: [] },
  { new: [], resolved: [], progressed: [], mentioned: [] },
  { new_lines: [], user_events: [], progress: [] },
]
const brokenOff = '网络中断，请检查网络后再次重试。若多次失败请联系运营老师。'
test.each<[string, () => Promise<any>, unknown[]]>([
  [
    'text',
    async () => reply(lines(rain, final)),
    [['text', '雨'], ['done', '雨夜', 2, ...findings, final], 'resolved'],
  ],
  [
    'a broken piece',
    async () => reply(lines('{"con', final)),
    [['error', broken], ['done', '雨夜', 2, ...findings, final], 'resolved'],
  ],
  [
    'a broken end',
    async () => reply(lines(rain, '{"done":true,"con')),
    [['text', '雨'], ['error', broken], `rejected: ${broken}`],
  ],
  [
    'a break after text',
    async () => reply(lines(rain, { error: 'timeout' })),
    [['text', '雨'], ['error', brokenOff], 'rejected: timeout'],
  ],
  [
    'a break before text',
    async () => reply(lines({ error: 'timeout' })),
    [['error', networkText], 'rejected: timeout'],
  ],
  [
    'a reason',
    async () => reply(lines(rain, { error: '内容违规' })),
    [['text', '雨'], ['error', '内容违规'], 'rejected: 内容违规'],
  ],
  [
    'too few words',
    async () => reply({ msg: '字数不足' }, 500),
    [['error', '字数不足'], 'rejected: 字数不足'],
  ],
  [
    'a refusal with a reason',
    async () => reply({ msg: '内容违规' }, 400),
    [['error', '内容违规'], 'rejected: 内容违规'],
  ],
  [
    'a failed service',
    async () => reply({ msg: '服务器忙' }, 500),
    [['error', networkText], `rejected: ${networkText}`],
  ],
  [
    'no reply',
    () => Promise.reject(new Error('request:fail timeout')),
    [['error', networkText], `rejected: ${networkText}`],
  ],
])('text of a chapter: %s', async (_, answer, expected) => {
  network.mockImplementation(answer)
  await settle(streamMethods.generateContentStream(chapter, tell('text'), tell('done'), tell('error')))
  expect(log).toEqual([...expected, 0])
  expect(network).toHaveBeenCalledOnce()
})

test('the prompt of a chapter is kept aside', async () => {
  network.mockResolvedValue(reply(lines({ type: 'prompt_debug', prompt: '写', content: 'x' })))
  await settle(streamMethods.generateContentStream(chapter, tell('text')))
  expect(log).toEqual(['resolved', 0])
  expect(JSON.parse(getStorage('debug_prompt'))).toMatchObject({ prompt: '写', chapter_title: '' })
})

const typed = { type: 'content', content: '雨' }
test.each<[string, () => Promise<any>, unknown[]]>([
  [
    'events',
    async () => reply(`data:${JSON.stringify(typed)}\n${lines('[DONE]', { type: 'done' })}`),
    [
      ['event', typed],
      ['done', { type: 'done' }],
    ],
  ],
  ['an error', async () => reply(lines({ type: 'error', message: '生成超限' })), [['error', '生成超限']]],
  ['nothing', async () => reply(lines('[DONE]')), [['error', interruptedText]]],
  ['too few words', async () => reply({ msg: '会员到期' }, 403), [['error', '会员到期']]],
  ['an error page', async () => reply('<h1>', 502), [['error', interruptedText]]],
  ['no reply', () => Promise.reject(new Error('request:fail timeout')), [['error', interruptedText]]],
])('chapter of a world: %s', async (_, answer, expected) => {
  network.mockImplementation(answer)
  streamMethods.generateWorldChapterContentStream(
    { chapter_id: 3 },
    tell('event'),
    tell('done'),
    tell('error'),
  )
  await vi.runAllTimersAsync()
  expect(log).toEqual(expected)
  expect(network.mock.lastCall![0].data).toEqual({
    chapter_id: 3,
    task_id: '',
    private_library: null,
    public_library_ids: [],
  })
})

test('an outline tells its failure only by rejecting', async () => {
  network.mockResolvedValueOnce(reply(lines(rain, { error: '字数不足' })))
  await settle(streamMethods.generateChapterStream({ novel_id: 1 }, tell('text')))
  network.mockRejectedValueOnce(new Error('request:fail Network error'))
  await settle(streamMethods.generateChapterStream({ novel_id: 1 }))
  expect(log).toEqual([['text', '雨'], 'rejected: 字数不足', 0, `rejected: ${networkText}`, 0])
})
