import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { dialogQueue } from '@/platform/dialogs'
import { useMessages } from '../messages/useMessages'
import { useGreeting } from './useGreeting'

vi.mock('@/api', () => ({ api: { getChatMessages: vi.fn(async () => ({ code: 200, data: { list: [] } })) } }))

it.each([
  ['user', 1],
  ['character', 0],
])(
  'if no greeting arrives within four minutes and the only message is from the %s, the user sees %i alerts about the timeout',
  async (role, alertCount) => {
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
