import { effectScope, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ChatMessage } from '@/api/records/chat'
import { openDialogs } from '@/platform/dialogs'
import type { ChatParts } from '../chat-parts'
import { useMessages } from '../messages/useMessages'
import { useTurn } from './useTurn'
import { useWriting } from './useWriting'

vi.mock('@/api', () => ({ api: { getChatMessages: vi.fn(), sendChatMessage: vi.fn() } }))

beforeEach(() => localStorage.clear())

function openChat() {
  const messages = useMessages()
  const writing = useWriting()
  const session = { session: ref({ id: 2 }), suggestions: ref([]), takeBalance: vi.fn(), askBalance: vi.fn() }
  const cost = { isWaived: () => true, confirmCost: async () => true }
  const parts = { session, messages, typewriter: {}, writing, cost } as unknown as ChatParts
  const scope = effectScope()
  return { messages, writing, scope, turn: scope.run(() => useTurn(parts))! }
}

it('a message that the service has taken stays, though nobody answers it and its page was left', async () => {
  vi.useFakeTimers()
  const taken = { id: 5, role: 'user', type: 'text' as const, content: '在吗？' }
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [taken] } })
  const { messages, writing, turn } = openChat()
  messages.join([taken])
  void turn.resumeTurn({ type: 'text', content: '在吗？' })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(messages.messages.value).toEqual([taken])
  expect(writing.text.value).toBe('')
  vi.useRealTimers()
})

it.each([
  ['are said anew', true],
  ['leave their field when the chat opens again', false],
])('words whose late reply has come %s', async (_, isSaidAgain) => {
  vi.useFakeTimers()
  vi.mocked(api.sendChatMessage).mockClear()
  const lost = Object.assign(new Error(), { isUnanswered: true })
  vi.mocked(api.sendChatMessage).mockRejectedValue(lost)
  vi.mocked(api.getChatMessages).mockRejectedValue(lost)
  const say = async (heard: ChatMessage[], opens?: boolean) => {
    const { messages, writing, turn } = openChat()
    messages.join(heard)
    writing.text.value = '继续'
    if (opens) turn.clearRead()
    void turn.requestChatSend()
    await vi.advanceTimersByTimeAsync(20_000)
  }
  const heard = { id: 1, role: 'character', type: 'text' as const, content: '灯亮了。' }
  await say([heard])
  await say([heard, { ...heard, id: 2, role: 'user', content: '继续' }, { ...heard, id: 3 }], !isSaidAgain)
  expect(api.sendChatMessage).toHaveBeenCalledTimes(isSaidAgain ? 2 : 1)
  vi.useRealTimers()
})

it('words are not sent again whose answer has come to a page that was left', async () => {
  vi.useFakeTimers()
  const own = { id: 1, role: 'user', type: 'text' as const, content: '在吗？' }
  const reply = { ...own, id: 2, role: 'character', content: '在。' }
  const taken = { code: 200, data: { user_message: own, character_message: reply } }
  vi.mocked(api.sendChatMessage)
    .mockClear()
    .mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 22_000, taken)))
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [own, reply] } })
  for (const isLeft of [true, false]) {
    const { messages, writing, turn, scope } = openChat()
    writing.text.value = '在吗？'
    void turn.requestChatSend()
    await vi.advanceTimersByTimeAsync(10)
    if (isLeft) scope.stop()
    await vi.advanceTimersByTimeAsync(25_000)
    if (!isLeft) expect(messages.messages.value).toMatchObject([own, reply])
  }
  expect(api.sendChatMessage).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it('a message that is refused while its page opens again is told as refused', async () => {
  vi.useFakeTimers()
  localStorage.token = '"x"'
  vi.mocked(api.sendChatMessage).mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve, 5000, { code: 400 })),
  )
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [] } })
  const left = openChat()
  left.writing.text.value = '在吗？'
  void left.turn.requestChatSend()
  await vi.advanceTimersByTimeAsync(10)
  left.scope.stop()
  const { writing, turn } = openChat()
  void turn.resumeTurn({ type: 'text', content: '在吗？' })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(openDialogs.at(-1)!.options).toMatchObject({ content: '发送失败，已返还预扣字包' })
  expect(writing.text.value).toBe('在吗？')
  openDialogs.pop()!.cancel()
  vi.useRealTimers()
})

it('a refusal that has cost nothing is told at once, though the service fails at every look', async () => {
  localStorage.token = '"x"'
  const refusal = Object.assign(new Error(), { msg: '内容违规', response: { status: 500 } })
  vi.mocked(api.sendChatMessage).mockRejectedValue(refusal)
  vi.mocked(api.getChatMessages).mockRejectedValue(refusal)
  const { writing, turn } = openChat()
  writing.text.value = '在吗？'
  await turn.requestChatSend()
  await vi.waitFor(() => expect(openDialogs.at(-1)?.options).toMatchObject({ content: '内容违规' }))
  openDialogs.pop()!.cancel()
})

it('words that nobody has answered yet are said again only by whoever would pay again', async () => {
  vi.useFakeTimers()
  const own = { id: 1, role: 'user', type: 'text' as const, content: '在吗？' }
  vi.mocked(api.sendChatMessage)
    .mockClear()
    .mockRejectedValue(Object.assign(new Error(), { isUnanswered: true }))
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [own] } })
  const { writing, turn } = openChat()
  for (const time of [1, 2]) {
    writing.text.value = '在吗？'
    void turn.requestChatSend()
    await vi.advanceTimersByTimeAsync(20_000)
    expect(openDialogs).toHaveLength(time - 1)
  }
  expect(api.sendChatMessage).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it.each(['its answer', 'the list'])(
  'a picture that was sent shows, though %s says nothing of it',
  async (by) => {
    const extra = { image_url: '', thumb_url: '', caption: '' }
    const taken = { id: 5, role: 'user', type: 'image' as const, content: '/lamp.jpg', extra }
    const reply = { id: 6, role: 'character', type: 'text' as const, content: '好亮。' }
    const lost = Object.assign(new Error(), { isUnanswered: true })
    vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [taken, reply] } })
    if (by === 'the list') vi.mocked(api.sendChatMessage).mockRejectedValue(lost)
    else vi.mocked(api.sendChatMessage).mockResolvedValue({ code: 200, data: { user_message: taken } })
    const { messages, writing, turn } = openChat()
    writing.image.value = { url: '/lamp.jpg', thumbnail: '/lamp-small.jpg' }
    await turn.requestChatSend()
    const shown = { image_url: '/lamp.jpg', thumb_url: '/lamp-small.jpg' }
    await vi.waitFor(() => expect(messages.messages.value[0]).toMatchObject({ id: 5, extra: shown }))
  },
)

it('what is typed while a message goes out stays in its field', async () => {
  vi.mocked(api.sendChatMessage).mockReturnValue(new Promise(() => {}))
  const { messages, writing, turn } = openChat()
  writing.text.value = '在吗？'
  const sending = turn.requestChatSend()
  writing.text.value = '在吗？我到了'
  await sending
  expect(messages.messages.value).toMatchObject([{ content: '在吗？' }])
  expect(writing.text.value).toBe('在吗？我到了')
})
