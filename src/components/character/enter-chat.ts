import type { Id } from '@/api/records/reply'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/**
 * Opens the chat with a character. `origin` tells the chat from where the user has come. Rejects if the page cannot
 * be opened.
 */
export function enterChat(
  id: Id,
  origin: { source: 'start' } | { source: 'moment' | 'adventure'; source_id: Id },
) {
  setStorage('chat_entry_character_id', id)
  return navigateTo('/pages/chat/chat', { id, ...origin })
}
