import type { Id } from '@/api/records/reply'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/** Rejects when the page cannot be opened. */
export function enterChat(
  id: Id,
  about: { source: 'start' } | { source: 'moment' | 'adventure'; source_id: Id },
) {
  setStorage('chat_entry_character_id', id)
  return navigateTo('/pages/chat/chat', { id, ...about })
}
