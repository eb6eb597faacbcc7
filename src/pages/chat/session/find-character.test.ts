import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { removeStorage, setStorage } from '@/platform/storage'
import { findCharacter } from './find-character'

vi.mock('@/api', () => ({ api: { getCreationChats: vi.fn() } }))

it.each([
  ['the address', { id: '5', character_id: '6' }, '7', 5],
  ['its other name', { id: 'x', character_id: '6' }, '7', 6],
  ['what was noted before', { session_id: '31' }, '7', 7],
  ['the chat', { session_id: '31' }, '', 9],
  ['nobody', { session_id: '32' }, '', 0],
])('whom a chat is with is told by %s', async (_, query, noted, character) => {
  vi.mocked(api.getCreationChats).mockResolvedValue({
    list: [{ session_id: '31', character_id: 0, target_id: 9 }],
  })
  if (noted) setStorage('chat_entry_character_id', noted)
  else removeStorage('chat_entry_character_id')
  expect(await findCharacter(query as Record<string, string>)).toBe(character)
})
