import { flushPromises } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import type { CommunityStart, CommunityWindow } from '@/shell/writing-community'
import { session } from '../session'
import { useCommunityTextDraft } from '../shared/text-drafts'
import './start'

const loaded = vi.hoisted(() => vi.fn())
vi.mock('../view-table', async (actual) => {
  const { h } = await import('vue')
  const { onAppEvent } = await import('@/platform/events')
  const view = {
    setup() {
      loaded()
      onAppEvent('loginSuccess', loaded)
      return () => h('textarea')
    },
  }
  const table = await actual<typeof import('../view-table')>()
  return { ...table, viewLoaders: { 'composer/composer': async () => ({ default: view }) } }
})

const { startWritingCommunity } = window as CommunityWindow
const start = async (values: Partial<CommunityStart>) => {
  const viewport = { topInset: 180, bottomInset: 0 }
  await startWritingCommunity!({
    origin: 'https://service.example',
    token: '',
    userId: 0,
    viewport,
    ...values,
  })
  await flushPromises()
}
const field = () => document.querySelector('textarea')

beforeAll(() => {
  document.body.innerHTML = '<div id="writing-app">正在打开创作社区…</div>'
  location.hash = '#/writing?kind=discussion&compose=1'
})

it.each(['https://service.example/', 'https://service.example/app', 'ftp://service.example'])(
  'the writing community does not start if the service address is %s: only an origin such as https://service.example is allowed',
  async (origin) => {
    await start({ origin })
    expect(document.body.textContent).toContain('正在打开')
  },
)

it('the drafts of a guest are still there after signing in, and another user does not see them', async () => {
  await start({ userId: 5, viewport: undefined })
  expect(session).toMatchObject({ token: '', userId: 0 })
  field()!.value = '一封写了一半的信'
  const { text: comment } = useCommunityTextDraft(() => 'reply 5')
  comment.value = '灯还亮着'
  const { text: untouched } = useCommunityTextDraft(() => 'reply 6')
  untouched.value = '我也这样想'

  await start({ token: 'a', userId: 5 })
  await start({ token: 'a', userId: 5 })
  expect(field()!.value).toBe('一封写了一半的信')
  expect(loaded).toHaveBeenCalledTimes(2)

  await start({ token: '' })
  await start({ token: 'b', userId: 5 })
  expect(field()!.value).toBe('一封写了一半的信')
  expect(comment.value).toBe('灯还亮着')
  expect(loaded).toHaveBeenCalledTimes(3)

  // User 5 edits the comment after signing in, so it is stored as a draft of user 5. Then user 6 signs in and sees no
  // drafts. When user 5 signs in again, the edited comment is back.
  comment.value = '灯还亮着。'
  expect(comment.value).toBe('灯还亮着。')
  await start({ token: '' })
  await start({ token: 'c', userId: 6 })
  expect(field()!.value).toBe('')
  expect([comment.value, untouched.value]).toEqual(['', ''])
  expect(session).toMatchObject({ token: 'c', userId: 6 })

  await start({ token: 'd', userId: 5 })
  expect(comment.value).toBe('灯还亮着。')
})
