import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { request } from '@/platform/http'
import { useRequestRunner } from '../useRequestRunner'
import type { AssistantScope } from '../workbench-client'
import { useJob, type AssistantJob } from './useJob'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))
vi.mock('@/shell/ensure-login', () => ({ ensureLogin: async () => true }))

const lost = () => Promise.reject(new Error('timeout'))
const replyWith = (data: unknown, code = 200, msg = '') => ({ code, msg, data })
const result = { text: '雨停了。' }
const ready = replyWith({ state: 'ready', result })
const running = replyWith({ state: 'running' })
const unstarted = replyWith({ state: 'quote' })
/**
 * A history with one result. The service sends a list as an object if some indexes are missing. Here, the only index
 * is 2.
 */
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

const openPage = (show = vi.fn(), scope: AssistantScope = { chapter_id: 3 }) => {
  const page = effectScope()
  const work = page.run(useRequestRunner)!
  const job = page.run(() => useJob(scope, work, show))!
  return { job, work, show, closePage: () => page.stop() }
}

function confirmJob(newReplies: typeof replies) {
  replies = newReplies
  const { job, ...page } = openPage()
  const confirmedJob: AssistantJob = { key: 'k', tool: 'continue', task: 'opening', anchor: null }
  job.quotedJob.value = {
    quote: { key: 'k', billing: '', price_words: 500, balance: 900 },
    job: confirmedJob,
  }
  void job.confirmQuote()
  return { job, ...page }
}
const later = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test.each<[string, typeof replies, string, boolean]>([
  ['an immediate result is shown', { generate: [replyWith(result)] }, '', false],
  [
    'after the connection was lost, the result is shown as soon as it is ready',
    { generate: [lost], job_status: [running, lost, ready] },
    '',
    false,
  ],
  [
    'a result that is not ready at once is shown later',
    { generate: [replyWith(null, 202)], job_status: [running, ready] },
    '',
    false,
  ],
  [
    'after the connection was lost, a result that is only in the history is shown',
    { generate: [lost], job_status: [replyWith(null, 404)], chapter: [inHistory] },
    '',
    false,
  ],
  ['a refusal is shown with its reason', { generate: [replyWith(null, 402, '字包不足')] }, '字包不足', false],
  [
    'after a server error, the result is shown if the job goes on',
    { generate: [busy], job_status: [running, ready] },
    '',
    false,
  ],
  [
    'a server error before the job has started is shown',
    { generate: [busy], job_status: [unstarted] },
    '服务器繁忙',
    false,
  ],
  [
    'after a server error, the error is shown if the service does not know the job',
    { generate: [busy], job_status: [replyWith(null, 404)], chapter: [replyWith({ history: [] })] },
    '服务器繁忙',
    false,
  ],
  [
    'if there is a server error and the state of the job cannot be loaded either, the user reads that there is no result yet',
    { generate: [busy], job_status: [busy] },
    '暂时未收到本次结果',
    true,
  ],
  [
    'a server error that has ended the job is shown',
    { generate: [busy], job_status: [replyWith({ state: 'failed' })] },
    '服务器繁忙',
    false,
  ],
  [
    'a server error at its start is shown, even if the service then refuses to tell the state of the job',
    { generate: [busy], job_status: [replyWith(null, 400, '任务不存在')] },
    '服务器繁忙',
    false,
  ],
  [
    'if the app has asked for the state of the job too soon, it asks again and shows the result',
    { generate: [busy], job_status: [replyWith(null, 429, '操作太频繁'), ready] },
    '',
    false,
  ],
  [
    'if the service is under maintenance when the app asks for the state of the job, the app asks again and shows the result',
    { generate: [lost], job_status: [failWith('系统维护中'), ready] },
    '',
    false,
  ],
  [
    'a server error because credits are missing is shown',
    { generate: [failWith('字包不足')], job_status: [ready] },
    '字包不足',
    false,
  ],
  [
    'if the login has expired, the user is told to log in, and can continue the job later',
    { generate: [replyWith(null, 401, '请先登录')] },
    '请先登录',
    true,
  ],
  [
    'if the connection was lost and the job has failed, the user reads that it was not finished',
    { generate: [lost], job_status: [replyWith({ state: 'failed' })] },
    '本次生成未完成',
    false,
  ],
  [
    'an empty result is reported as unreadable',
    { generate: [replyWith({ text: ' ' })], job_status: [replyWith({ state: 'ready' })] },
    '未能读取',
    false,
  ],
  [
    'if the connection breaks and the service has not begun to work, the user reads this and can continue the job later',
    { generate: [lost], job_status: [unstarted] },
    '服务端尚未开始生成',
    true,
  ],
  [
    'if no request gets a reply, the user reads that there is no result yet',
    { generate: [lost], job_status: [lost] },
    '暂时未收到本次结果',
    true,
  ],
  [
    'if the connection was lost and the service then refuses to tell the state of the job, the reason for this refusal is shown',
    { generate: [lost], job_status: [replyWith(null, 403, '无权')] },
    '无权',
    true,
  ],
])('a job of the writing assistant: %s', async (_, given, message, stays) => {
  const { job, work, show } = confirmJob(given)
  await later(60)
  expect([work.busy.value, job.isAwaitingResult.value, job.quotedJob.value]).toEqual([false, false, null])
  expect(work.message.value).toContain(message)
  expect(show.mock.calls.map(([{ text }]) => text)).toEqual(message ? [] : ['雨停了。'])
  expect(job.pendingJob.value !== null).toBe(stays)
})

test('a job of the writing assistant that never started is sent again without asking the user about the price again', async () => {
  const { job, show } = confirmJob({ generate: [lost, replyWith(result)], job_status: [unstarted] })
  await later(60)
  void job.resume()
  await later(1)
  expect(sentActions).toEqual(['generate', 'job_status', 'job_status', 'job_status', 'generate'])
  expect(show).toHaveBeenCalledOnce()
})

test('a pending job of the writing assistant survives a restart of the app, until its result was shown', async () => {
  confirmJob({ generate: [() => new Promise(() => {})], job_status: [busy, ready] })
  const show = vi.fn()
  const reopened = () => openPage(show).job
  expect(openPage(show, { short_novel_id: 3 }).job.pendingJob.value).toBeNull()
  void reopened().resume()
  await later(4)
  expect(show).toHaveBeenCalledWith(result, expect.objectContaining({ key: 'k', task: 'opening' }))
  expect(reopened().pendingJob.value).toBeNull()
})

test('if the page is closed while the writing assistant is working, the result is offered when the page opens again', async () => {
  const { closePage, show } = confirmJob({ generate: [lost], job_status: [running, ready] })
  closePage()
  await later(10)
  expect(show).not.toHaveBeenCalled()
  const reopened = openPage()
  void reopened.job.resume()
  await later(1)
  expect(reopened.show).toHaveBeenCalledWith(result, expect.objectContaining({ key: 'k' }))
})

test('if the phone has slept while the writing assistant was working, the app asks for the result once more', async () => {
  const { show } = confirmJob({ generate: [lost], job_status: [running, ready] })
  await later(1)
  vi.setSystemTime(Date.now() + 300_000)
  await later(3)
  expect(show).toHaveBeenCalledOnce()
})

test('a pending job of the writing assistant is still offered when the page opens again after the service was busy, but not for longer than half an hour', async () => {
  confirmJob({ generate: [() => new Promise(() => {})], job_status: [busy] })
  const reopened = () => openPage().job
  void reopened().resume()
  await later(40)
  expect(reopened().pendingJob.value).toMatchObject({ key: 'k' })
  await later(1800)
  void reopened().resume()
  await later(40)
  expect(reopened().pendingJob.value).toBeNull()
})
