import { beforeEach, expect, test, vi } from 'vitest'
import { request } from '@/platform/http'
import { useBusyWork } from '../useBusyWork'
import { useJob, type AssistantJob } from './useJob'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))
vi.mock('@/shell/check-login', () => ({ checkLogin: async () => true }))

const lost = () => Promise.reject(new Error('timeout'))
const says = (data: unknown, code = 200, msg = '') => ({ code, msg, data })
const result = { text: '雨停了。' }
const ready = says({ state: 'ready', result })
const running = says({ state: 'running' })
const unstarted = says({ state: 'quote' })
/** A list with gaps comes as a record. */
const inHistory = says({ history: { 2: { quote_key: 'k', result_text: '雨停了。' } } })
type Answer = object | (() => Promise<unknown>)

/** The service says so by its status, too. */
const fails = (msg: string) => async () => ({ status: 500, headers: {}, data: says(null, 500, msg) })
const busy = fails('服务器繁忙')

let answers: Record<string, Answer[]>
let asked: string[]
beforeEach(() => {
  vi.useFakeTimers()
  asked = []
  localStorage.clear()
  vi.mocked(request).mockImplementation(async ({ url }) => {
    const action = /action=(\w+)/.exec(url)![1]!
    asked.push(action)
    const list = answers[action]!
    const answer = list.length > 1 ? list.shift()! : list[0]!
    return typeof answer === 'function' ? answer() : { status: 200, headers: {}, data: answer }
  })
})

function confirmed(given: typeof answers) {
  answers = given
  const work = useBusyWork()
  const show = vi.fn()
  const job = useJob({ chapter_id: 3 }, work, show)
  const own: AssistantJob = { key: 'k', tool: 'continue', task: 'opening', anchor: null }
  job.offer.value = { quote: { key: 'k', billing: '', price_words: 500, balance: 900 }, job: own }
  void job.confirm()
  return { job, work, show }
}
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test.each<[string, typeof answers, string, boolean]>([
  ['the result at once', { generate: [says(result)] }, '', false],
  ['a lost reply', { generate: [lost], job_status: [running, lost, ready] }, '', false],
  ['a running job', { generate: [says(null, 202)], job_status: [running, ready] }, '', false],
  ['a forgotten job', { generate: [lost], job_status: [says(null, 404)], chapter: [inHistory] }, '', false],
  ['a refusal', { generate: [says(null, 402, '字包不足')] }, '字包不足', false],
  ['a failure behind which it goes on', { generate: [busy], job_status: [running, ready] }, '', false],
  ['a failure before it began', { generate: [busy], job_status: [unstarted] }, '服务器繁忙', false],
  [
    'a failure that left nothing',
    { generate: [busy], job_status: [says(null, 404)], chapter: [says({ history: [] })] },
    '服务器繁忙',
    false,
  ],
  ['a failure of every look, too', { generate: [busy], job_status: [busy] }, '暂时未收到本次结果', true],
  [
    'a failure that has ended the job',
    { generate: [busy], job_status: [says({ state: 'failed' })] },
    '服务器繁忙',
    false,
  ],
  [
    'a failure, and a refused look',
    { generate: [busy], job_status: [says(null, 400, '任务不存在')] },
    '服务器繁忙',
    false,
  ],
  [
    'a failure, and a look that comes too soon',
    { generate: [busy], job_status: [says(null, 429, '操作太频繁'), ready] },
    '',
    false,
  ],
  ['a look while nobody may', { generate: [lost], job_status: [fails('系统维护中'), ready] }, '', false],
  ['a failure for want of words', { generate: [fails('字包不足')], job_status: [ready] }, '字包不足', false],
  ['an ended login', { generate: [says(null, 401, '请先登录')] }, '请先登录', true],
  ['a failed job', { generate: [lost], job_status: [says({ state: 'failed' })] }, '本次生成未完成', false],
  [
    'an empty result',
    { generate: [says({ text: ' ' })], job_status: [says({ state: 'ready' })] },
    '未能读取',
    false,
  ],
  ['a job never begun', { generate: [lost], job_status: [unstarted] }, '服务端尚未开始生成', true],
  ['silence', { generate: [lost], job_status: [lost] }, '暂时未收到本次结果', true],
  ['a refused look', { generate: [lost], job_status: [says(null, 403, '无权')] }, '无权', true],
])('%s', async (_, given, message, stays) => {
  const { job, work, show } = confirmed(given)
  await later(60)
  expect([work.busy.value, job.waiting.value, job.offer.value]).toEqual([false, false, null])
  expect(work.message.value).toContain(message)
  expect(show.mock.calls.map(([{ text }]) => text)).toEqual(message ? [] : ['雨停了。'])
  expect(job.pending.value !== null).toBe(stays)
})

test('a job that had not begun goes on under the same price', async () => {
  const { job, show } = confirmed({ generate: [lost, says(result)], job_status: [unstarted] })
  await later(60)
  void job.resume()
  await later(1)
  expect(asked).toEqual(['generate', 'job_status', 'job_status', 'job_status', 'generate'])
  expect(show).toHaveBeenCalledOnce()
})

test('a job is still there when the app opens again, without its place in the text, until its result was shown', async () => {
  confirmed({ generate: [() => new Promise(() => {})], job_status: [busy, ready] })
  const show = vi.fn()
  const reopened = () => useJob({ chapter_id: 3 }, useBusyWork(), show)
  expect(useJob({ short_novel_id: 3 }, useBusyWork(), show).pending.value).toBeNull()
  void reopened().resume()
  await later(4)
  expect(show).toHaveBeenCalledWith(result, expect.objectContaining({ key: 'k', task: 'opening' }))
  expect(reopened().pending.value).toBeNull()
})

test('a phone that slept while it waited looks once more', async () => {
  const { show } = confirmed({ generate: [lost], job_status: [running, ready] })
  await later(1)
  vi.setSystemTime(Date.now() + 300_000)
  await later(3)
  expect(show).toHaveBeenCalledOnce()
})
