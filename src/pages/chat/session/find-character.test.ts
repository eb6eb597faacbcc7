import { expect, it, vi } from 'vitest'
import { api } from '@/api'
import { removeStorage, setStorage } from '@/platform/storage'
import { findCharacterId } from './find-character'

vi.mock('@/api', () => ({ api: { getCreationChats: vi.fn() } }))

it.each([
  ['from `id` in the URL', { id: '5', character_id: '6' }, '7', 5],
  ['from `character_id` in the URL if `id` is not a number', { id: 'x', character_id: '6' }, '7', 6],
  ['from the storage of the device if the URL names only the session', { session_id: '31' }, '7', 7],
  ['from the list of chats if neither the URL nor the device has it', { session_id: '31' }, '', 9],
  [
    'as 0 if it is neither in the URL nor on the device nor in the list of chats',
    { session_id: '32' },
    '',
    0,
  ],
])('when a chat opens, the id of its character is read %s', async (_, query, storedId, characterId) => {
  vi.mocked(api.getCreationChats).mockResolvedValue({
    list: [{ session_id: '31', character_id: 0, target_id: 9 }],
  })
  if (storedId) setStorage('chat_entry_character_id', storedId)
  else removeStorage('chat_entry_character_id')
  expect(await findCharacterId(query as Record<string, string>)).toBe(characterId)
})
