import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import type { Chat } from '../chat-state'
import type { DraftImage, PendingMessage } from './user-message'

interface StoredDraft {
  text: string
  image?: DraftImage
  /** The message that was still pending when the page was left. */
  turn?: PendingMessage
}

/** Stores the draft on the device and restores it when the chat is opened again. */
export function useStoredDraft({ session, draft, sending }: Chat) {
  const storage = useUnsavedBackup<StoredDraft>('chat_writing', String(session.characterId.value), () => {
    const text = draft.typedText()
    const image = draft.image.value
    const pendingMessage = sending.pendingMessage.value
    return text || image || pendingMessage ? { text, image, turn: pendingMessage } : null
  })
  const stored = storage.read()
  draft.text.value ||= stored?.text ?? ''
  draft.image.value ??= stored?.image
  sending.clearAnsweredDraft()
  if (stored?.turn) void sending.resumeSending(stored.turn)
  storage.start()
}
