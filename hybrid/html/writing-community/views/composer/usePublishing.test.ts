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
const silence = createApiError({ message: '网络连接失败', isReplyLost: true })
const refusal = createApiError({ message: '啾币余额不足', code: 400 })

/** What the service holds, and what it does with the next drafts: an error is thrown after the deed, or instead. */
let posts: { id: number; title: string }[]
let outcomes: { isDone: boolean; failure?: Error; isLast?: boolean }[]
let isReachable: boolean
/** Whether the author's records are shown: until a draft has left, and from then on. */
let shown: [before: boolean, after: boolean]

beforeEach(() => {
  posts = [{ id: 1, title: '灯塔' }]
  isReachable = true
  shown = [true, true]
  vi.mocked(writingV2Request).mockImplementation(async (action, _, body: any) => {
    if (!isReachable) throw silence
    if (action === 'list') {
      if (!shown[0]) throw refusal
      return { items: [...posts] }
    }
    shown[0] = shown[1]
    const { isDone, failure, isLast = false } = outcomes.shift()!
    const id = posts.length + 1
    if (isDone) posts.push({ id, title: body.title })
    isReachable = !isLast
    if (failure) throw failure
    return { id }
  })
})

function composer() {
  const words = reactive({
    title: '灯塔',
    body: '怎么熄？',
    editor_note: '',
    coins: 15,
    response_deadline: '',
  })
  const draft = { words, photos: ref([]), attempt: reactive({ sent: '', unanswered: null }) }
  const { name, mode } = modeOf({ kind: 'help', compose: '1' })
  const { publish } = usePublishing(draft as unknown as Draft, mode, undefined)
  return { words, send: () => publish(contentOf(name, words)) }
}

it('a request that was lost on its way is sent again, one that has arrived is not', async () => {
  outcomes = [
    { isDone: false, failure: silence },
    { isDone: true, failure: silence },
  ]
  const { send } = composer()
  await expect(send()).rejects.toBe(silence)
  expect(await send()).toMatchObject({ created: { id: 2 }, isFormer: false })
  expect(posts).toHaveLength(2)
})

it('while nobody knows what has come of a request, it is not sent again, and later words are told apart', async () => {
  outcomes = [
    { isDone: true, failure: silence, isLast: true },
    { isDone: false, failure: silence },
    { isDone: true },
  ]
  const { words, send } = composer()
  await expect(send()).rejects.toBe(silence)
  words.body = '怎么熄才不像意外？'
  await expect(send()).rejects.toBe(silence)
  isReachable = true
  expect(await send()).toMatchObject({ created: { id: 2 }, isFormer: true })
  await expect(send()).rejects.toBe(silence)
  expect(posts).toHaveLength(2)
  expect(await send()).toMatchObject({ created: { id: 3 }, isFormer: false })
})

it.each<[string, typeof shown]>([
  ['not shown', [false, false]],
  ['shown too late', [false, true]],
  ['shown no more', [true, false]],
])('records that are %s keep nobody from publishing, and have a repeat asked about', async (_, now) => {
  shown = now
  outcomes = [{ isDone: true, failure: silence }, { isDone: true }]
  const { send } = composer()
  await expect(send()).rejects.toBe(silence)
  vi.mocked(showConfirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await expect(send()).rejects.toThrow('已取消')
  expect(posts).toHaveLength(2)
  expect(await send()).toMatchObject({ created: { id: 3 } })
})

it('a refused request is no draft on its way', async () => {
  outcomes = [{ isDone: false, failure: refusal }, { isDone: true }]
  const { send } = composer()
  await expect(send()).rejects.toBe(refusal)
  expect(await send()).toMatchObject({ created: { id: 2 }, isFormer: false })
})
