import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { dialogQueue } from '@/platform/dialogs'
import { useMessages } from '../messages/useMessages'
import { useGreeting } from './useGreeting'

vi.mock('@/api', () => ({ api: { getChatMessages: vi.fn(async () => ({ code: 200, data: { list: [] } })) } }))

it.each([
  ['an alert tells the user, even after the user has written a message', 'user', 1],
  ['no alert appears, because the chat already shows another message from the character', 'character', 0],
])(
  'if the greeting of the character does not arrive within four minutes, %s',
  async (_, role, alertCount) => {
    vi.useFakeTimers()
    dialogQueue.splice(0)
    const messages = useMessages()
    messages.merge([{ id: 1, role, type: 'text', content: '在吗？' }])
    void effectScope().run(() => useGreeting(messages).waitAndShow(2))
    await vi.advanceTimersByTimeAsync(250_000)
    expect(dialogQueue).toHaveLength(alertCount)
    vi.useRealTimers()
  },
)
