import { beforeEach, expect, test, vi } from 'vitest'
import { request } from '@/platform/http'
import { useBusyWork } from '../useBusyWork'
import { useJob, type AssistantJob } from './useJob'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))
vi.mock('@/shell/check-login', () => ({ checkLogin: async () => true }))

const lost = () => Promise.reject(new Error('timeout'))
const replyWith = (data: unknown, code = 200, msg = '') => ({ code, msg, data })
const result = { text: '雨停了。' }
const ready = replyWith({ state: 'ready', result })
const running = replyWith({ state: 'running' })
const unstarted = replyWith({ state: 'quote' })
/** A history with one result. It is an object, because the service sends lists with missing indexes in this form. */
const inHistory = replyWith({ history: { 2: { quote_key: 'k', result_text: '雨停了。' } } })
type Reply = object | (() => Promise<unknown>)

/** A server error. The code in the reply is the same as its HTTP status. */
const failWith = (msg: string) => async () => ({ status: 500, headers: {}, data: replyWith(null, 500, msg) })
const busy = failWith('服务器繁忙')

let replies: Record<string, Reply[]>
let sentActions: string[]
beforeEach(() => {
  vi.useFakeTimers()
  sentActions = []
  localStorage.clear()
  vi.mocked(request).mockImplementation(async ({ url }) => {
    const action = /action=(\w+)/.exec(url)![1]!
    sentActions.push(action)
    const list = replies[action]!
    const answer = list.length > 1 ? list.shift()! : list[0]!
    return typeof answer === 'function' ? answer() : { status: 200, headers: {}, data: answer }
  })
})

function confirmJob(newReplies: typeof replies) {
  replies = newReplies
  const work = useBusyWork()
  const show = vi.fn()
  const job = useJob({ chapter_id: 3 }, work, show)
  const confirmedJob: AssistantJob = { key: 'k', tool: 'continue', task: 'opening', anchor: null }
  job.offer.value = { quote: { key: 'k', billing: '', price_words: 500, balance: 900 }, job: confirmedJob }
  void job.confirm()
  return { job, work, show }
}
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test.each<[string, typeof replies, string, boolean]>([
  ['an immediate result', { generate: [replyWith(result)] }, '', false],
  ['a lost reply', { generate: [lost], job_status: [running, lost, ready] }, '', false],
  [
    'the reply that the job is running',
    { generate: [replyWith(null, 202)], job_status: [running, ready] },
    '',
    false,
  ],
  [
    'a lost reply, if the result is only in the history',
    { generate: [lost], job_status: [replyWith(null, 404)], chapter: [inHistory] },
    '',
    false,
  ],
  ['a refusal', { generate: [replyWith(null, 402, '字包不足')] }, '字包不足', false],
  ['a server error, while the job goes on', { generate: [busy], job_status: [running, ready] }, '', false],
  [
    'a server error before the job has started',
    { generate: [busy], job_status: [unstarted] },
    '服务器繁忙',
    false,
  ],
  [
    'a server error that left no job',
    { generate: [busy], job_status: [replyWith(null, 404)], chapter: [replyWith({ history: [] })] },
    '服务器繁忙',
    false,
  ],
  [
    'server errors for the job and for its status',
    { generate: [busy], job_status: [busy] },
    '暂时未收到本次结果',
    true,
  ],
  [
    'a server error that has ended the job',
    { generate: [busy], job_status: [replyWith({ state: 'failed' })] },
    '服务器繁忙',
    false,
  ],
  [
    'a server error and a refused status request',
    { generate: [busy], job_status: [replyWith(null, 400, '任务不存在')] },
    '服务器繁忙',
    false,
  ],
  [
    'a server error and a status request that came too soon',
    { generate: [busy], job_status: [replyWith(null, 429, '操作太频繁'), ready] },
    '',
    false,
  ],
  [
    'a status request during maintenance',
    { generate: [lost], job_status: [failWith('系统维护中'), ready] },
    '',
    false,
  ],
  [
    'a server error because credits are missing',
    { generate: [failWith('字包不足')], job_status: [ready] },
    '字包不足',
    false,
  ],
  ['an expired login', { generate: [replyWith(null, 401, '请先登录')] }, '请先登录', true],
  [
    'a lost reply, if the job has failed',
    { generate: [lost], job_status: [replyWith({ state: 'failed' })] },
    '本次生成未完成',
    false,
  ],
  [
    'an empty result',
    { generate: [replyWith({ text: ' ' })], job_status: [replyWith({ state: 'ready' })] },
    '未能读取',
    false,
  ],
  [
    'a lost request for a job that never started',
    { generate: [lost], job_status: [unstarted] },
    '服务端尚未开始生成',
    true,
  ],
  ['no reply to any request', { generate: [lost], job_status: [lost] }, '暂时未收到本次结果', true],
  [
    'a refused status request',
    { generate: [lost], job_status: [replyWith(null, 403, '无权')] },
    '无权',
    true,
  ],
])('the user sees the result, or why there is none, after %s', async (_, given, message, stays) => {
  const { job, work, show } = confirmJob(given)
  await later(60)
  expect([work.busy.value, job.waiting.value, job.offer.value]).toEqual([false, false, null])
  expect(work.message.value).toContain(message)
  expect(show.mock.calls.map(([{ text }]) => text)).toEqual(message ? [] : ['雨停了。'])
  expect(job.pending.value !== null).toBe(stays)
})

test('a job that has not started is sent again without asking for a new price', async () => {
  const { job, show } = confirmJob({ generate: [lost, replyWith(result)], job_status: [unstarted] })
  await later(60)
  void job.resume()
  await later(1)
  expect(sentActions).toEqual(['generate', 'job_status', 'job_status', 'job_status', 'generate'])
  expect(show).toHaveBeenCalledOnce()
})

test('a pending job survives a restart of the app, until its result was shown', async () => {
  confirmJob({ generate: [() => new Promise(() => {})], job_status: [busy, ready] })
  const show = vi.fn()
  const reopened = () => useJob({ chapter_id: 3 }, useBusyWork(), show)
  expect(useJob({ short_novel_id: 3 }, useBusyWork(), show).pending.value).toBeNull()
  void reopened().resume()
  await later(4)
  expect(show).toHaveBeenCalledWith(result, expect.objectContaining({ key: 'k', task: 'opening' }))
  expect(reopened().pending.value).toBeNull()
})

test('if the phone has slept during the wait, the app asks for the result once more', async () => {
  const { show } = confirmJob({ generate: [lost], job_status: [running, ready] })
  await later(1)
  vi.setSystemTime(Date.now() + 300_000)
  await later(3)
  expect(show).toHaveBeenCalledOnce()
})
