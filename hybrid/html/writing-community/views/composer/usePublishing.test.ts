import { beforeEach, expect, it, vi } from 'vitest'
import { reactive, ref } from 'vue'
import { createApiError } from '@/api/request-client'
import { showConfirm } from '@/shell/dialogs'
import { writingV2Request } from '../../request'
import { contentOf } from './content'
import type { Draft } from './draft'
import { modeOf } from './modes'
import { usePublishing } from './usePublishing'

vi.mock('@/shell/dialogs', () => ({ showConfirm: vi.fn() }))
vi.mock('../../request', () => ({ writingV2Request: vi.fn() }))
const lostReply = createApiError({ message: '网络连接失败', isReplyLost: true })
const refusal = createApiError({ message: '啾币余额不足', code: 400 })

/**
 * The posts that the mocked service has saved, and what happens to the next posts that the app sends. With `failure`
 * the app gets an error, even if the post was created.
 */
let posts: { id: number; title: string }[]
let outcomes: { isCreated: boolean; failure?: Error; goesOffline?: boolean }[]
let isOnline: boolean
/** Whether the list of the author's own posts can be loaded, before and after the first post is sent. */
let canListPosts: [before: boolean, after: boolean]

beforeEach(() => {
  posts = [{ id: 1, title: '灯塔' }]
  isOnline = true
  canListPosts = [true, true]
  vi.mocked(writingV2Request).mockImplementation(async (action, _, body: any) => {
    if (!isOnline) throw lostReply
    if (action === 'list') {
      if (!canListPosts[0]) throw refusal
      return { items: [...posts] }
    }
    canListPosts[0] = canListPosts[1]
    const { isCreated, failure, goesOffline = false } = outcomes.shift()!
    const id = posts.length + 1
    if (isCreated) posts.push({ id, title: body.title })
    isOnline = !goesOffline
    if (failure) throw failure
    return { id }
  })
})

function composer() {
  const fields = reactive({
    title: '灯塔',
    body: '怎么熄？',
    editor_note: '',
    coins: 15,
    response_deadline: '',
  })
  const draft = { fields, photos: ref([]), lastAttempt: reactive({ sent: '', unanswered: null }) }
  const { name, mode } = modeOf({ kind: 'help', compose: '1' })
  const { publish } = usePublishing(draft as unknown as Draft, mode, undefined)
  return { fields, send: () => publish(contentOf(name, fields)) }
}

it('a post that never reached the service is sent again, but not one that was created although the reply was lost', async () => {
  outcomes = [
    { isCreated: false, failure: lostReply },
    { isCreated: true, failure: lostReply },
  ]
  const { send } = composer()
  await expect(send()).rejects.toBe(lostReply)
  expect(await send()).toMatchObject({ created: { id: 2 }, lacksLatestEdits: false })
  expect(posts).toHaveLength(2)
})

it('a post that was created while the connection broke is found on a later attempt, and the author learns that it lacks later edits', async () => {
  outcomes = [
    { isCreated: true, failure: lostReply, goesOffline: true },
    { isCreated: false, failure: lostReply },
    { isCreated: true },
  ]
  const { fields, send } = composer()
  await expect(send()).rejects.toBe(lostReply)
  fields.body = '怎么熄才不像意外？'
  await expect(send()).rejects.toBe(lostReply)
  isOnline = true
  expect(await send()).toMatchObject({ created: { id: 2 }, lacksLatestEdits: true })
  await expect(send()).rejects.toBe(lostReply)
  expect(posts).toHaveLength(2)
  expect(await send()).toMatchObject({ created: { id: 3 }, lacksLatestEdits: false })
})

it.each<[string, typeof canListPosts]>([
  ['can never be loaded', [false, false]],
  ['could not be loaded before the post was sent', [false, true]],
  ['can no longer be loaded after the post was sent', [true, false]],
])(
  "if the reply to a new post was lost and the list of the author's posts %s, the app asks before it sends the post again",
  async (_, now) => {
    canListPosts = now
    outcomes = [{ isCreated: true, failure: lostReply }, { isCreated: true }]
    const { send } = composer()
    await expect(send()).rejects.toBe(lostReply)
    vi.mocked(showConfirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
    await expect(send()).rejects.toThrow('已取消')
    expect(posts).toHaveLength(2)
    expect(await send()).toMatchObject({ created: { id: 3 } })
  },
)

it('a post that the service has refused can be sent again without a confirmation', async () => {
  outcomes = [{ isCreated: false, failure: refusal }, { isCreated: true }]
  const { send } = composer()
  await expect(send()).rejects.toBe(refusal)
  expect(await send()).toMatchObject({ created: { id: 2 }, lacksLatestEdits: false })
})
