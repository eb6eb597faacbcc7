import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApiError } from '@/api/request-client'
import type { PostComment } from '../records'
import { writingV2Request } from '../request'
import { session } from '../session'
import { usePostActions } from './usePostActions'

vi.mock('../request', () => ({ writingV2Request: vi.fn() }))
const lostReply = createApiError({ message: '网络连接失败', isReplyLost: true })
const refusal = createApiError({ message: '内容含有违规词', code: 400 })

/**
 * The comments that the mocked service has saved, and what happens to the next requests: whether the service carries
 * them out, and which error the app gets.
 */
let stored: PostComment[]
let outcomes: { isDone: boolean; failure?: Error }[]
let isReachable: boolean

function sender(replies = [...stored]) {
  const messages: string[] = []
  const post = { id: 5, replies }
  const { send } = usePostActions({
    post: () => post,
    reload: () => writingV2Request('detail'),
    successText: (action) => (action === 'reply' ? '评论已提交' : '举报已提交'),
    showMessage: (text) => messages.push(text),
  })
  return { messages, send, comment: () => send('reply', { text: '灯还亮着', parent_id: 0 }) }
}

beforeEach(() => {
  Object.assign(session, { token: 'token', userId: 1 })
  stored = [{ id: 1, parent_id: 0, author_id: 1, body: '灯还亮着' }]
  isReachable = true
  vi.mocked(writingV2Request).mockImplementation(async (action, _, body: any) => {
    if (action === 'detail') {
      if (!isReachable) throw lostReply
      return { replies: [...stored] }
    }
    const { isDone, failure } = outcomes.shift()!
    if (isDone) stored.push({ id: stored.length + 1, parent_id: 0, author_id: 1, body: body.text })
    if (failure) throw failure
  })
})

it('if the connection breaks while a comment is sent, the comment counts as sent once the post shows it; an older one with the same text is ignored', async () => {
  outcomes = [
    { isDone: false, failure: lostReply },
    { isDone: true, failure: lostReply },
  ]
  const { messages, comment } = sender()
  expect(await comment()).toBe(false)
  expect(messages.at(-1)).toBe('网络连接失败')
  expect(await comment()).toBe(true)
  expect(messages.at(-1)).toBe('评论已提交')
})

it('a post without comments can be commented on, even if the service sends an empty object instead of an empty list', async () => {
  outcomes = [{ isDone: true }]
  expect(await sender({} as PostComment[]).comment()).toBe(true)
})

it('if the reply to a new comment is lost and the user taps send again, the comment is looked for and not sent twice', async () => {
  outcomes = [{ isDone: true, failure: lostReply }]
  const { comment } = sender()
  isReachable = false
  expect(await comment()).toBe(false)
  expect(await comment()).toBe(false)
  isReachable = true
  expect(await sender().comment()).toBe(true)
  expect(stored).toHaveLength(2)
})

it('a user who reports a post reads whether the service has accepted the report, even if the post cannot be reloaded', async () => {
  outcomes = [{ isDone: false }, { isDone: false, failure: refusal }]
  isReachable = false
  const { messages, send } = sender()
  expect(await send('report', { reply_id: 0, text: '抄袭' })).toBe(true)
  expect(messages.at(-1)).toBe('举报已提交')
  await flushPromises()
  expect(await send('report', { reply_id: 0, text: '抄袭' })).toBe(false)
  expect(messages.at(-1)).toBe('内容含有违规词')
})
