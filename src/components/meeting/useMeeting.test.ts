import { effectScope, reactive, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { maybeChargedText } from '@/api/failure-keywords'
import type { LatestMeeting } from '@/api/records/meeting'
import { createApiError } from '@/api/request-client'
import type { PaidRequest } from '@/composables/create-paid-request'
import {
  noMeeting,
  useMeeting,
  type DiscussionKind,
  type MeetingCalls,
  type MeetingRecord,
} from './useMeeting'
import type { TaskOptions } from './useTaskWatcher'

beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-03-01T12:00:00+08:00') }))
afterEach(() => void vi.useRealTimers())

const minutes = 60_000
const ok = (data: object = {}) => ({ code: 200, data })
const line = (content: string) => ({ speaker: '沈渡', character_id: 1, content })
const done = (...contents: string[]) =>
  ok({ status: 2, result: { discussion: contents.map(line), actual_cost: 700 } })
const running = ok({ status: 1 })
const lost = Object.assign(new Error('您的网络遇到问题，请刷新后重试'), { isReplyLost: true })

function setUpMeeting(
  replies: Partial<Record<keyof MeetingCalls, () => Promise<any>>> = {},
  customOptions?: TaskOptions,
  record?: MeetingRecord,
) {
  const calls = {
    startMeetingTask: vi.fn(async () => ok({ task_id: 7 })),
    loadTask: vi.fn(async () => running),
    markTimeout: vi.fn(async () => ok({ status: 3 })),
    markRead: vi.fn(async () => ok()),
    findLatest: vi.fn(async () => ok({ task: null })),
    ...replies,
  } as any
  const options = {
    paidRequestOptions: { kind: 'meeting', subject: 1 },
    calls,
    taskOptions: customOptions,
    record,
    isWanted: () => scope.active,
    opinion: ref(''),
    waitingMessages: () => [],
    onResult: vi.fn(),
    onFailed: vi.fn(),
  }
  const scope = effectScope()
  const meeting = scope.run(() => useMeeting(options))!
  const visibleTexts = () => meeting.typingAnimation.visibleEntries.value.map(({ content }) => content)
  const goOn = () => {
    meeting.addOpinion(options.opinion.value.trim())
    return meeting.begin('continuation')
  }
  return { meeting, visibleTexts, goOn, close: () => scope.stop(), ...options }
}

it('when a discussion between characters is continued, the earlier part stays on the screen, and only the new part appears letter by letter', async () => {
  const { meeting, visibleTexts, goOn, calls, onResult, opinion } = setUpMeeting()
  calls.loadTask.mockResolvedValueOnce(running).mockResolvedValueOnce(done('灯灭了。', '谁灭的？'))
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(5000 + 4 * 20 + 30)
  expect(visibleTexts()).toEqual(['灯灭了。'])
  expect(meeting.isReady.value).toBe(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(visibleTexts()).toEqual(['灯灭了。', '谁灭的？'])

  calls.loadTask.mockResolvedValue(done('是我。'))
  opinion.value = ' 说实话 '
  await goOn()
  expect(calls.startMeetingTask).toHaveBeenLastCalledWith(
    { parent_task_id: 7, user_opinion: '说实话' },
    expect.anything(),
  )
  await vi.advanceTimersByTimeAsync(10)
  expect(visibleTexts()).toEqual(['灯灭了。', '谁灭的？', '说实话'])
  expect(meeting.typingAnimation.typingEntry.value?.content).toBe('是我。')
  meeting.typingAnimation.finish()
  expect(visibleTexts()).toEqual(['灯灭了。', '谁灭的？', '说实话', '是我。'])
  expect(meeting.cost.value).toBe(1400)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onResult).toHaveBeenCalledTimes(2)
  expect(calls.markRead).toHaveBeenCalledTimes(2)
})

it('if a new discussion between characters cannot start, the last one stays, and the opinion that the user typed is not lost', async () => {
  const { meeting, visibleTexts, goOn, close, calls, opinion } = setUpMeeting({
    loadTask: async () => done('灯灭了。'),
  })
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(1000)
  calls.startMeetingTask.mockResolvedValueOnce({ code: 402, msg: '字包不足' })
  expect(await meeting.begin('opening')).toEqual({ code: 402, message: '字包不足' })
  calls.startMeetingTask.mockRejectedValueOnce(new Error('已取消生成'))
  opinion.value = '再想想'
  expect(await goOn()).toEqual({ code: undefined, message: '已取消生成' })
  expect(visibleTexts()).toEqual(['灯灭了。', '再想想'])
  expect(meeting).toMatchObject({ taskId: { value: 7 }, isReady: { value: true } })

  await goOn()
  expect(calls.startMeetingTask.mock.lastCall[0].user_opinion).toBe('再想想')

  await vi.advanceTimersByTimeAsync(1000)
  calls.startMeetingTask.mockRejectedValueOnce(new Error('已取消生成'))
  opinion.value = '留着下次说'
  await goOn()
  close()
  expect(opinion.value).toBe('留着下次说')
})

it('if a discussion fails to go on, the next attempt continues from the same point and sends the opinion of the user again', async () => {
  const { meeting, goOn, calls, opinion } = setUpMeeting({ loadTask: vi.fn(async () => done('灯灭了。')) })
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(1000)
  calls.startMeetingTask.mockResolvedValueOnce(ok({ task_id: 8 }))
  calls.loadTask.mockResolvedValueOnce(ok({ status: 3 }))
  opinion.value = '再想想'
  await goOn()
  await vi.advanceTimersByTimeAsync(1000)
  expect(meeting.taskId.value).toBe(7)
  await goOn()
  expect(calls.startMeetingTask.mock.lastCall[0]).toEqual({ parent_task_id: 7, user_opinion: '再想想' })
})

it('if two new discussions fail one after the other, the user continues the second one', async () => {
  const { meeting, goOn, calls } = setUpMeeting({ loadTask: async () => ok({ status: 3 }) })
  for (const task_id of [7, 8]) {
    calls.startMeetingTask.mockResolvedValueOnce(ok({ task_id }))
    await meeting.begin('opening')
    await vi.advanceTimersByTimeAsync(1000)
  }
  await goOn()
  expect(calls.startMeetingTask.mock.lastCall[0].parent_task_id).toBe(8)
})

it('an opinion from a failed discussion stays in its field when a new discussion starts without it', async () => {
  const task = { task_id: 6, status: 3, payload: { user_opinion: '说实话' } }
  const { meeting, opinion } = setUpMeeting({
    loadTask: async () => done('灯灭了。'),
    findLatest: async () => ok({ task }),
  })
  await meeting.loadDiscussion()
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(1000)
  expect(meeting.hasCharacterMessages.value).toBe(true)
  expect(opinion.value).toBe('说实话')
})

it('a user can start a first discussion if the service refuses to look for an earlier one, but not if it may exist', async () => {
  const { meeting, calls } = setUpMeeting()
  for (const refusal of [{ code: 400 }, { code: 0 }, { success: false }]) {
    calls.findLatest.mockResolvedValueOnce({ ...refusal, msg: '暂无会议' })
    expect(await meeting.loadDiscussion()).toBeUndefined()
  }
  for (const code of [401, 429, 500]) {
    calls.findLatest.mockResolvedValueOnce({ code })
    await expect(meeting.loadDiscussion()).rejects.toMatchObject({ code })
  }
  calls.findLatest.mockRejectedValueOnce(Object.assign(new Error(), { code: 400, isReplyLost: true }))
  await expect(meeting.loadDiscussion()).rejects.toThrow()
})

it('if the reply to starting a meeting is lost, the app finds the meeting, even if the service cannot be reached at first', async () => {
  const { meeting, calls } = setUpMeeting()
  const lose = async (_: unknown, paidRequest: PaidRequest) => {
    paidRequest.markSent()
    throw lost
  }
  const latest = (task_id: number) => ok({ task: { task_id, status: 1 } })
  await meeting.loadDiscussion()
  calls.startMeetingTask.mockImplementationOnce(lose)
  calls.findLatest.mockResolvedValueOnce(latest(7))
  expect(await meeting.begin('opening')).toBeUndefined()
  expect(meeting.taskId.value).toBe(7)

  const other = setUpMeeting({ findLatest: vi.fn(async () => latest(7)) })
  await other.meeting.loadDiscussion()
  await vi.advanceTimersByTimeAsync(0)
  other.calls.loadTask.mockResolvedValue(done('灯灭了。'))
  await vi.advanceTimersByTimeAsync(20_000)
  other.calls.startMeetingTask.mockImplementationOnce(lose)
  other.calls.findLatest.mockRejectedValueOnce(lost)
  expect(await other.goOn()).toMatchObject({ message: maybeChargedText })
  other.calls.findLatest.mockResolvedValue(latest(8))
  const takeUp = vi.fn(async () => true)
  expect(await other.meeting.resumeOrConfirmRetry(takeUp)).toBe(false)
  // The first call has found and resumed the discussion whose start reply was lost. So no request is pending any
  // more, and the second call allows the user to start a new discussion.
  expect(await other.meeting.resumeOrConfirmRetry(takeUp)).toBe(true)
  expect(takeUp).toHaveBeenCalledTimes(1)
})

it.each([
  [
    'if the reply to the start of a discussion reports an error, but contains a new task id, the discussion has started all the same',
    '服务器繁忙',
    8,
    8,
  ],
  [
    'a discussion that is refused for missing credits has not started, even if the reply contains a new task id',
    '字包不足，请充值',
    8,
    7,
  ],
  [
    'if the reply to the start of a discussion reports an error and contains the task id of the last discussion, no new one has started',
    '服务器繁忙',
    7,
    7,
  ],
])('%s', async (_, message, task_id, taskId) => {
  const { meeting, goOn, calls } = setUpMeeting({ loadTask: vi.fn(async () => done('灯灭了。')) })
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(1000)
  const failure = { message, code: 500, response: { status: 500 }, data: { task_id } }
  calls.startMeetingTask.mockRejectedValueOnce(createApiError(failure))
  expect(await goOn()).toEqual(taskId === 8 ? undefined : { code: 500, message })
  expect(meeting.taskId.value).toBe(taskId)
})

it.each<[string, DiscussionKind, object, string[], number]>([
  [
    'starts a new discussion between characters, the app finds it later and shows it in place of the previous one',
    'opening',
    done('谁在门外？').data,
    ['谁在门外？'],
    8,
  ],
  [
    'continues a discussion between characters, the app finds the new part later and shows it below the earlier one',
    'continuation',
    done('是我。').data,
    ['灯灭了。', '说实话', '是我。'],
    8,
  ],
  [
    'continues a discussion between characters and the new part fails, the earlier part stays',
    'continuation',
    { status: 3 },
    ['灯灭了。', '说实话'],
    7,
  ],
])('if the connection breaks when the user %s', async (_, kind, found, lines, taskId) => {
  const { meeting, visibleTexts, opinion, calls } = setUpMeeting({
    loadTask: vi.fn(async () => done('灯灭了。')),
  })
  await meeting.loadDiscussion()
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(1000)
  calls.startMeetingTask.mockImplementationOnce(async (_: unknown, paidRequest: PaidRequest) => {
    paidRequest.markSent()
    throw lost
  })
  calls.findLatest.mockRejectedValueOnce(lost)
  const user_opinion = (opinion.value = kind === 'continuation' ? '说实话' : '')
  meeting.addOpinion(user_opinion)
  await meeting.begin(kind)

  const task = { task_id: 8, payload: { user_opinion }, ...found }
  calls.findLatest.mockResolvedValueOnce(ok({ task })).mockRejectedValue(lost)
  const takeUp = async (task: LatestMeeting) => !(await meeting.loadDiscussion(task))!.hasFailed
  expect(await meeting.resumeOrConfirmRetry(takeUp)).toBe(taskId === 7)
  meeting.typingAnimation.finish()
  expect(visibleTexts()).toEqual(lines)
  expect(meeting.taskId.value).toBe(taskId)
  expect(opinion.value).toBe('')
})

it.each<[string, () => Promise<any>, string | undefined]>([
  [
    'why a discussion between characters has failed',
    async () => ok({ status: 3, error_msg: '角色们吵起来了' }),
    '角色们吵起来了',
  ],
  [
    'to retry if a discussion between characters fails without a reason',
    async () => ok({ status: 3 }),
    '生成失败，请重试',
  ],
  [
    'to retry if a finished discussion between characters has no result',
    async () => ok({ status: 2 }),
    '生成失败，请重试',
  ],
  [
    'to retry if a discussion between characters has an unknown status',
    async () => ok({ status: 9 }),
    '生成失败，请重试',
  ],
])('the user is told %s', async (_, loadTask, message) => {
  const { meeting, onFailed } = setUpMeeting({ loadTask })
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(onFailed.mock.calls).toEqual([[message]])
  expect(meeting.runningKind.value).toBe(false)
})

it('after ten minutes the app asks the service to mark a discussion as timed out, and asks again if the service refuses', async () => {
  const { meeting, calls, onFailed } = setUpMeeting()
  const created_at = '2026-03-01 11:55:00'
  calls.findLatest.mockResolvedValue(ok({ task: { task_id: 7, status: 1, created_at } }))
  calls.markTimeout.mockResolvedValueOnce({ code: 500 })
  await meeting.loadDiscussion()
  await vi.advanceTimersByTimeAsync(5 * minutes - 1)
  expect(calls.markTimeout).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1 * minutes)
  expect(calls.markTimeout).toHaveBeenCalledTimes(2)
  expect(meeting.runningKind.value).toBe(false)
  expect(onFailed.mock.calls).toEqual([['']])
})

it('when a continued discussion is opened again, the earlier part appears at once and the new part is typed out', async () => {
  const { meeting, visibleTexts, calls } = setUpMeeting()
  const result = { discussion: [line('是我。')], full_discussion: ['灯灭了。', '是我。'].map(line) }
  calls.findLatest.mockResolvedValue(ok({ task: { task_id: 7, status: 2, result } }))
  await meeting.loadDiscussion()
  expect(visibleTexts()).toEqual(['灯灭了。'])
  await vi.advanceTimersByTimeAsync(1000)
  expect(visibleTexts()).toEqual(['灯灭了。', '是我。'])
})

it.each([
  ['as a new discussion', 8],
  ['in place of the earlier part', 7],
])(
  'when the user returns to a discussion between characters that has gone on meanwhile, the new part appears below the earlier one, even if the service has stored it %s',
  async (_, task_id) => {
    const record = reactive(noMeeting())
    const first = setUpMeeting({}, undefined, record)
    first.calls.startMeetingTask.mockImplementation(
      () => new Promise((answer) => setTimeout(answer, 100, ok({ task_id: 7 }))),
    )
    void first.meeting.begin('opening')
    // The page is closed before the reply to the start request arrives.
    first.close()
    await vi.advanceTimersByTimeAsync(100)

    const second = setUpMeeting({ loadTask: vi.fn(async () => done('灯灭了。')) }, undefined, record)
    second.meeting.waitIfRunning()
    await vi.advanceTimersByTimeAsync(1000)
    second.opinion.value = '说实话'
    second.calls.startMeetingTask.mockResolvedValue(ok({ task_id }))
    second.calls.loadTask.mockResolvedValue(running)
    await second.goOn()
    second.close()

    const third = setUpMeeting(
      { loadTask: vi.fn(async () => done('是我。')) },
      undefined,
      reactive(JSON.parse(JSON.stringify(record))),
    )
    expect(third.visibleTexts()).toEqual(['灯灭了。', '说实话'])
    third.meeting.waitIfRunning()
    await vi.advanceTimersByTimeAsync(1000)
    expect(third.visibleTexts()).toEqual(['灯灭了。', '说实话', '是我。'])
    expect(third.meeting.cost.value).toBe(1400)
    expect(third.opinion.value).toBe('')
    third.close()

    const fourth = setUpMeeting(
      {},
      undefined,
      reactive<MeetingRecord>({ ...noMeeting(), running: 'opening' }),
    )
    fourth.meeting.waitIfRunning()
    expect(fourth.meeting.runningKind.value).toBe(false)
  },
)

const progressByWord: Record<string, 'done' | 'failed'> = { success: 'done', failed: 'failed' }
const chapterTaskOptions: TaskOptions = {
  progressOf: (status) => progressByWord[String(status)] ?? 'running',
  timeoutText: '会议超时，请稍后重试',
  waitsForReply: true,
}

it('a discussion about a chapter that ends while the phone sleeps is shown, even if the phone is offline for some seconds after that', async () => {
  const { meeting, visibleTexts, calls, onFailed } = setUpMeeting({}, chapterTaskOptions)
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(1000)
  vi.setSystemTime(Date.now() + 12 * minutes)
  calls.loadTask.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  const result = { discussion: [line('灯灭了。')] }
  calls.loadTask.mockResolvedValue(ok({ status: 'success', result }))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(onFailed).not.toHaveBeenCalled()
  expect(visibleTexts()).toEqual(['灯灭了。'])
})

it('if characters discuss a chapter and have not finished after ten minutes, the user is told that it took too long', async () => {
  const { meeting, visibleTexts, calls, onFailed } = setUpMeeting({}, chapterTaskOptions)
  calls.loadTask.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 20_000, ok())))
  await meeting.begin('opening')
  await vi.advanceTimersByTimeAsync(24_000)
  expect(calls.loadTask).toHaveBeenCalledTimes(1)
  calls.loadTask.mockResolvedValue({ code: 500 })
  await vi.advanceTimersByTimeAsync(10 * minutes)
  expect(onFailed.mock.calls).toEqual([['会议超时，请稍后重试']])
  expect(calls.markTimeout).toHaveBeenCalledTimes(1)

  const result = { discussion: [line('灯灭了。')] }
  calls.loadTask.mockResolvedValue(ok({ status: 'success', result }))
  await meeting.loadDiscussion(7)
  meeting.typingAnimation.finish()
  expect(visibleTexts()).toEqual(['灯灭了。'])
})
