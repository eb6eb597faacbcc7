import { effectScope, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api'
import type { ChatMessage } from '@/api/records/chat'
import { dialogQueue } from '@/platform/dialogs'
import type { ChatParts } from '../chat-parts'
import { useMessages } from '../messages/useMessages'
import { useSending } from './useSending'
import { useDraft } from './useDraft'

vi.mock('@/api', () => ({ api: { getChatMessages: vi.fn(), sendChatMessage: vi.fn() } }))

beforeEach(() => localStorage.clear())

function openChat() {
  const messages = useMessages()
  const draft = useDraft()
  const session = {
    chatSession: ref({ id: 2 }),
    suggestedReplies: ref([]),
    updateBalance: vi.fn(),
    loadBalance: vi.fn(),
  }
  const costQuestion = { isQuestionOff: () => true, confirmCost: async () => true }
  const parts = { session, messages, typewriter: {}, draft, costQuestion } as unknown as ChatParts
  const scope = effectScope()
  return { messages, draft, scope, sending: scope.run(() => useSending(parts))! }
}

it('a sent message stays in the chat if the page was closed and opened again and no reply comes', async () => {
  vi.useFakeTimers()
  const stored = { id: 5, role: 'user', type: 'text' as const, content: '在吗？' }
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [stored] } })
  const { messages, draft, sending } = openChat()
  messages.merge([stored])
  void sending.resumeSending({ type: 'text', content: '在吗？' })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(messages.list.value).toEqual([stored])
  expect(draft.text.value).toBe('')
  vi.useRealTimers()
})

it.each([
  ['the user can send the same text once more as a new message', true],
  ['this message is removed from the input field when the user opens the chat again', false],
])(
  'if the character has answered a message after the app had stopped waiting, %s',
  async (_, isSentAgain) => {
    vi.useFakeTimers()
    vi.mocked(api.sendChatMessage).mockClear()
    const lost = Object.assign(new Error(), { isReplyLost: true })
    vi.mocked(api.sendChatMessage).mockRejectedValue(lost)
    vi.mocked(api.getChatMessages).mockRejectedValue(lost)
    const send = async (loaded: ChatMessage[], isReopened?: boolean) => {
      const { messages, draft, sending } = openChat()
      messages.merge(loaded)
      draft.text.value = '继续'
      if (isReopened) sending.clearAnsweredDraft()
      void sending.requestChatSend()
      await vi.advanceTimersByTimeAsync(20_000)
    }
    const greeting = { id: 1, role: 'character', type: 'text' as const, content: '灯亮了。' }
    await send([greeting])
    await send(
      [greeting, { ...greeting, id: 2, role: 'user', content: '继续' }, { ...greeting, id: 3 }],
      !isSentAgain,
    )
    expect(api.sendChatMessage).toHaveBeenCalledTimes(isSentAgain ? 2 : 1)
    vi.useRealTimers()
  },
)

it('a user who closes a chat and sends the same message again finds the reply, and the message is sent only once', async () => {
  vi.useFakeTimers()
  const userMessage = { id: 1, role: 'user', type: 'text' as const, content: '在吗？' }
  const reply = { ...userMessage, id: 2, role: 'character', content: '在。' }
  const response = { code: 200, data: { user_message: userMessage, character_message: reply } }
  vi.mocked(api.sendChatMessage)
    .mockClear()
    .mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 22_000, response)))
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [userMessage, reply] } })
  for (const isClosed of [true, false]) {
    const { messages, draft, sending, scope } = openChat()
    draft.text.value = '在吗？'
    void sending.requestChatSend()
    await vi.advanceTimersByTimeAsync(10)
    if (isClosed) scope.stop()
    await vi.advanceTimersByTimeAsync(25_000)
    if (!isClosed) expect(messages.list.value).toMatchObject([userMessage, reply])
  }
  expect(api.sendChatMessage).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it('if a message is refused after the chat was closed and opened again, the user is told', async () => {
  vi.useFakeTimers()
  localStorage.token = '"x"'
  vi.mocked(api.sendChatMessage).mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve, 5000, { code: 400 })),
  )
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [] } })
  const closed = openChat()
  closed.draft.text.value = '在吗？'
  void closed.sending.requestChatSend()
  await vi.advanceTimersByTimeAsync(10)
  closed.scope.stop()
  const { draft, sending } = openChat()
  void sending.resumeSending({ type: 'text', content: '在吗？' })
  await vi.advanceTimersByTimeAsync(20_000)
  expect(dialogQueue.at(-1)!.options).toMatchObject({ content: '发送失败，已返还预扣字包' })
  expect(draft.text.value).toBe('在吗？')
  dialogQueue.pop()!.cancel()
  vi.useRealTimers()
})

it('if the service refuses a message, the reason is shown at once, even if the list of messages cannot be loaded', async () => {
  localStorage.token = '"x"'
  const refusal = Object.assign(new Error(), { msg: '内容违规', response: { status: 500 } })
  vi.mocked(api.sendChatMessage).mockRejectedValue(refusal)
  vi.mocked(api.getChatMessages).mockRejectedValue(refusal)
  const { draft, sending } = openChat()
  draft.text.value = '在吗？'
  await sending.requestChatSend()
  await vi.waitFor(() => expect(dialogQueue.at(-1)?.options).toMatchObject({ content: '内容违规' }))
  dialogQueue.pop()!.cancel()
})

it('a message that is still unanswered is sent again only if the user agrees to pay again', async () => {
  vi.useFakeTimers()
  const userMessage = { id: 1, role: 'user', type: 'text' as const, content: '在吗？' }
  vi.mocked(api.sendChatMessage)
    .mockClear()
    .mockRejectedValue(Object.assign(new Error(), { isReplyLost: true }))
  vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [userMessage] } })
  const { draft, sending } = openChat()
  for (const attempt of [1, 2]) {
    draft.text.value = '在吗？'
    void sending.requestChatSend()
    await vi.advanceTimersByTimeAsync(20_000)
    expect(dialogQueue).toHaveLength(attempt - 1)
  }
  expect(api.sendChatMessage).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

it.each(['its response', 'the list of messages'])(
  'a sent image stays visible in the chat if %s does not contain the address of the image',
  async (source) => {
    const extra = { image_url: '', thumb_url: '', caption: '' }
    const stored = { id: 5, role: 'user', type: 'image' as const, content: '/lamp.jpg', extra }
    const reply = { id: 6, role: 'character', type: 'text' as const, content: '好亮。' }
    const lost = Object.assign(new Error(), { isReplyLost: true })
    vi.mocked(api.getChatMessages).mockResolvedValue({ code: 200, data: { list: [stored, reply] } })
    if (source === 'the list of messages') vi.mocked(api.sendChatMessage).mockRejectedValue(lost)
    else vi.mocked(api.sendChatMessage).mockResolvedValue({ code: 200, data: { user_message: stored } })
    const { messages, draft, sending } = openChat()
    draft.image.value = { url: '/lamp.jpg', thumbnail: '/lamp-small.jpg' }
    await sending.requestChatSend()
    const expected = { image_url: '/lamp.jpg', thumb_url: '/lamp-small.jpg' }
    await vi.waitFor(() => expect(messages.list.value[0]).toMatchObject({ id: 5, extra: expected }))
  },
)

it('a text that is typed while a message is being sent stays in the field', async () => {
  vi.mocked(api.sendChatMessage).mockReturnValue(new Promise(() => {}))
  const { messages, draft, sending } = openChat()
  draft.text.value = '在吗？'
  const sent = sending.requestChatSend()
  draft.text.value = '在吗？我到了'
  await sent
  expect(messages.list.value).toMatchObject([{ content: '在吗？' }])
  expect(draft.text.value).toBe('在吗？我到了')
})
