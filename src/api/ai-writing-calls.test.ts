import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { request } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { networkText, GENERATION_INTERRUPT_TEXT } from './failure-keywords'
import { aiWritingCalls } from './ai-writing-calls'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

const network = vi.mocked(request)
const parseErrorText = '数据解析失败，请稍后重试'
const lines = (...events: (object | string)[]) =>
  events.map((event) => `data: ${typeof event === 'string' ? event : JSON.stringify(event)}\n`).join('')
const reply = (data: unknown, status = 200) => ({ status, headers: {}, data })

let log: unknown[]
const logCall =
  (name: string) =>
  (...values: any[]) =>
    void log.push([name, ...values])

/** Skips all pauses, and logs how the call ended and after how many milliseconds. */
async function runToEnd(call: Promise<unknown>) {
  const start = Date.now()
  const logEnd = (outcome: string) => log.push(outcome, Date.now() - start)
  call.then(
    () => logEnd('resolved'),
    (failure) => logEnd(`rejected: ${failure.message}`),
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

test('a title that AI writes appears piece by piece', async () => {
  setStorage('token', 'abc')
  network.mockResolvedValue(reply(lines({ content: '雨' }, { content: '夜' }, 'oops', { done: true })))
  const start = Date.now()
  const onContent = (text: string) => log.push([text, Date.now() - start])
  await runToEnd(aiWritingCalls.generateTitleStream({ idea: '渡口' }, onContent, logCall('done')))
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
    'the template arrives, and then the app is told that AI is done',
    reply(lines(template, { done: true }, '!')),
    [['template', choice], ['done'], 'resolved', 0],
  ],
  [
    'the template arrives even if the service does not say that AI is done',
    reply(lines(template)),
    [['template', choice], 'resolved', 0],
  ],
  [
    'if the reply is unreadable, the error message says so',
    reply(lines('[DONE]')),
    [['error', parseErrorText], `rejected: ${parseErrorText}`, 0],
  ],
  [
    'if AI stops with an error, the error message gives the reason',
    reply(lines({ error: '敏感信息' })),
    [['error', '敏感信息'], 'rejected: 敏感信息', 0],
  ],
  [
    'if the service refuses, the error message gives its reason',
    reply({ code: 402, msg: '字数不足' }),
    [['error', '字数不足'], 'rejected: 字数不足', 0],
  ],
  [
    'if the service refuses with an HTTP error status, the error message gives its reason',
    reply({ msg: '字数不足' }, 402),
    [['error', '字数不足'], 'rejected: 字数不足', 0],
  ],
  [
    'if the service replies with an error page, the error message gives the HTTP status',
    reply('<h1>', 502),
    [['error', 'HTTP 502'], 'rejected: HTTP 502', 0],
  ],
])('the app asks AI to choose a template: %s', async (_, answer, expected) => {
  network.mockResolvedValue(answer)
  await runToEnd(
    aiWritingCalls.autoSelectTemplateStream({}, logCall('template'), logCall('done'), logCall('error')),
  )
  expect(log).toEqual(expected)
})

test('if the connection is lost while AI writes a template, the error is reported once, and the request is not sent again', async () => {
  network.mockRejectedValue(new Error('request:fail timeout'))
  await runToEnd(
    aiWritingCalls.generateTemplateStream({}, logCall('template'), logCall('done'), logCall('error')),
  )
  expect(network.mock.calls).toEqual([[expect.objectContaining({ timeout: 300_000 })]])
  expect(log).toEqual([['error', networkText], `rejected: ${networkText}`, 0])
})

const chapter = { chapter_num: '1', chapter_title: '雨夜' }
const rain = { content: '雨' }
const final = { done: true, content: '雨夜', word_count: 2 }
/** What `onDone` receives if AI has found no characters, foreshadows or plot lines in the chapter. */
const emptyIntel = [
  { status: 'no_config', differences: [] },
  { new: [], resolved: [], progressed: [], mentioned: [] },
  { new_lines: [], user_events: [], progress: [] },
]
const brokenOffText = '网络中断，请检查网络后再次重试。若多次失败请联系运营老师。'
test.each<[string, () => Promise<any>, unknown[]]>([
  [
    'the text arrives piece by piece, and then the app is told that it is complete',
    async () => reply(lines(rain, final)),
    [['text', '雨'], ['done', '雨夜', 2, ...emptyIntel, final], 'resolved'],
  ],
  [
    'if a piece of the text is unreadable, an error is reported, but the rest of the text still arrives',
    async () => reply(lines('{"con', final)),
    [['error', parseErrorText], ['done', '雨夜', 2, ...emptyIntel, final], 'resolved'],
  ],
  [
    'if the end of the reply is unreadable, the request fails',
    async () => reply(lines(rain, '{"done":true,"con')),
    [['text', '雨'], ['error', parseErrorText], `rejected: ${parseErrorText}`],
  ],
  [
    'if a timeout breaks off the text, the error message says that the connection was interrupted',
    async () => reply(lines(rain, { error: 'timeout' })),
    [['text', '雨'], ['error', brokenOffText], 'rejected: timeout'],
  ],
  [
    'if a timeout occurs before the first piece of text, the error message is about the network',
    async () => reply(lines({ error: 'timeout' })),
    [['error', networkText], 'rejected: timeout'],
  ],
  [
    'if AI stops with an error after a piece of text, the error message gives the reason',
    async () => reply(lines(rain, { error: '内容违规' })),
    [['text', '雨'], ['error', '内容违规'], 'rejected: 内容违规'],
  ],
  [
    'if the user has too few credits, the error message says so',
    async () => reply({ msg: '字数不足' }, 500),
    [['error', '字数不足'], 'rejected: 字数不足'],
  ],
  [
    'if the service refuses, the error message gives its reason',
    async () => reply({ msg: '内容违规' }, 400),
    [['error', '内容违规'], 'rejected: 内容违规'],
  ],
  [
    'if the server fails, the error message is about the network',
    async () => reply({ msg: '服务器忙' }, 500),
    [['error', networkText], `rejected: ${networkText}`],
  ],
  [
    'if no reply arrives, the error message is about the network',
    () => Promise.reject(new Error('request:fail timeout')),
    [['error', networkText], `rejected: ${networkText}`],
  ],
])('the app asks AI to write the text of a chapter: %s', async (_, answer, expected) => {
  network.mockImplementation(answer)
  await runToEnd(
    aiWritingCalls.generateContentStream(chapter, logCall('text'), logCall('done'), logCall('error')),
  )
  expect(log).toEqual([...expected, 0])
  expect(network).toHaveBeenCalledOnce()
})

test('the prompt that the service sends with a chapter is stored for debugging, and not shown to the user', async () => {
  network.mockResolvedValue(reply(lines({ type: 'prompt_debug', prompt: '写', content: 'x' })))
  await runToEnd(aiWritingCalls.generateContentStream(chapter, logCall('text')))
  expect(log).toEqual(['resolved', 0])
  expect(JSON.parse(getStorage('debug_prompt'))).toMatchObject({ prompt: '写', chapter_title: '' })
})

const typed = { type: 'content', content: '雨' }
test.each<[string, () => Promise<any>, unknown[]]>([
  [
    'the text arrives, and then the app is told that it is complete',
    async () => reply(`data:${JSON.stringify(typed)}\n${lines('[DONE]', { type: 'done' })}`),
    [
      ['event', typed],
      ['done', { type: 'done' }],
    ],
  ],
  [
    'if AI stops with an error, the error message gives the reason',
    async () => reply(lines({ type: 'error', message: '生成超限' })),
    [['error', '生成超限']],
  ],
  [
    'if the reply contains no text, the error message says that the connection was interrupted',
    async () => reply(lines('[DONE]')),
    [['error', GENERATION_INTERRUPT_TEXT]],
  ],
  [
    'if the membership has expired, the error message says so',
    async () => reply({ msg: '会员到期' }, 403),
    [['error', '会员到期']],
  ],
  [
    'if the service replies with an error page, the error message says that the connection was interrupted',
    async () => reply('<h1>', 502),
    [['error', GENERATION_INTERRUPT_TEXT]],
  ],
  [
    'if no reply arrives, the error message says that the connection was interrupted',
    () => Promise.reject(new Error('request:fail timeout')),
    [['error', GENERATION_INTERRUPT_TEXT]],
  ],
])('the app asks AI to write a chapter of a story in a world: %s', async (_, answer, expected) => {
  network.mockImplementation(answer)
  aiWritingCalls.generateWorldChapterContentStream(
    { chapter_id: 3 },
    logCall('event'),
    logCall('done'),
    logCall('error'),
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

test('if AI cannot finish the outline of a chapter, the error gives the reason', async () => {
  network.mockResolvedValueOnce(reply(lines(rain, { error: '字数不足' })))
  await runToEnd(aiWritingCalls.generateChapterStream({ novel_id: 1 }, logCall('text')))
  network.mockRejectedValueOnce(new Error('request:fail Network error'))
  await runToEnd(aiWritingCalls.generateChapterStream({ novel_id: 1 }))
  expect(log).toEqual([['text', '雨'], 'rejected: 字数不足', 0, `rejected: ${networkText}`, 0])
})
