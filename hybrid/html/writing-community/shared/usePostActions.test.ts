import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApiError } from '@/api/request-client'
import type { WritingReply } from '../records'
import { writingV2Request } from '../request'
import { session } from '../session'
import { usePostActions } from './usePostActions'

vi.mock('../request', () => ({ writingV2Request: vi.fn() }))
const silence = createApiError({ message: '网络连接失败', isReplyLost: true })
const refusal = createApiError({ message: '内容含有违规词', code: 400 })

/** What the service holds, and what it does with the next actions: an error is thrown after the deed, or instead. */
let stored: WritingReply[]
let outcomes: { isDone: boolean; failure?: Error }[]
let isReachable: boolean

function sender(replies = [...stored]) {
  const told: string[] = []
  const post = { id: 5, replies }
  const { send } = usePostActions({
    post: () => post,
    reload: () => writingV2Request('detail'),
    successText: (action) => (action === 'reply' ? '评论已提交' : '举报已提交'),
    showMessage: (text) => told.push(text),
  })
  return { told, send, comment: () => send('reply', { text: '灯还亮着', parent_id: 0 }) }
}

beforeEach(() => {
  Object.assign(session, { token: 'token', userId: 1 })
  stored = [{ id: 1, parent_id: 0, author_id: 1, body: '灯还亮着' }]
  isReachable = true
  vi.mocked(writingV2Request).mockImplementation(async (action, _, body: any) => {
    if (action === 'detail') {
      if (!isReachable) throw silence
      return { replies: [...stored] }
    }
    const { isDone, failure } = outcomes.shift()!
    if (isDone) stored.push({ id: stored.length + 1, parent_id: 0, author_id: 1, body: body.text })
    if (failure) throw failure
  })
})

it('a comment whose answer was lost counts as sent if it stands there, though the same words stood there before', async () => {
  outcomes = [
    { isDone: false, failure: silence },
    { isDone: true, failure: silence },
  ]
  const { told, comment } = sender()
  expect(await comment()).toBe(false)
  expect(told.at(-1)).toBe('网络连接失败')
  expect(await comment()).toBe(true)
  expect(told.at(-1)).toBe('评论已提交')
})

it('the first comment is sent where the service has a record for no list', async () => {
  outcomes = [{ isDone: true }]
  expect(await sender({} as WritingReply[]).comment()).toBe(true)
})

it('while nobody knows what has come of a comment, it is not sent again, also by another visit', async () => {
  outcomes = [{ isDone: true, failure: silence }]
  const { comment } = sender()
  isReachable = false
  expect(await comment()).toBe(false)
  expect(await comment()).toBe(false)
  isReachable = true
  expect(await sender().comment()).toBe(true)
  expect(stored).toHaveLength(2)
})

it('what was taken is told as taken, also when the post cannot be loaded afterwards', async () => {
  outcomes = [{ isDone: false }, { isDone: false, failure: refusal }]
  isReachable = false
  const { told, send } = sender()
  expect(await send('report', { reply_id: 0, text: '抄袭' })).toBe(true)
  expect(told.at(-1)).toBe('举报已提交')
  await flushPromises()
  expect(await send('report', { reply_id: 0, text: '抄袭' })).toBe(false)
  expect(told.at(-1)).toBe('内容含有违规词')
})
