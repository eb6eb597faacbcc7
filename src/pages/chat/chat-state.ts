import { inject, provide, ref, type InjectionKey } from 'vue'
import { useAppearance } from './appearance/useAppearance'
import { useMemorySelection } from './memory/useMemorySelection'
import { useDeletion } from './messages/useDeletion'
import { useMessages } from './messages/useMessages'
import { useOlderMessages } from './messages/useOlderMessages'
import { useRephrasing } from './messages/useRephrasing'
import { useTypewriter } from './messages/useTypewriter'
import { useSession } from './session/useSession'
import { useImageUpload } from './composer/useImageUpload'
import { useCostQuestion } from './composer/useCostQuestion'
import { useSending } from './composer/useSending'
import { useDraft } from './composer/useDraft'

/** The panels that open over the chat, one at a time. */
export type Panel = 'settings' | 'wallpaper' | 'export' | 'character'

/** The state of one chat. Its components read it through `useChat`. */
function createChat() {
  const messages = useMessages()
  const session = useSession(messages)
  const typewriter = useTypewriter()
  const draft = useDraft()
  const costQuestion = useCostQuestion(session)
  const parts = { session, messages, typewriter, draft, costQuestion }

  return {
    ...parts,
    sending: useSending(parts),
    imageUpload: useImageUpload(draft),
    olderMessages: useOlderMessages(session, messages),
    rephrasing: useRephrasing(parts),
    deletion: useDeletion(parts),
    memorySelection: useMemorySelection(session),
    appearance: useAppearance(session),
    visiblePanel: ref<Panel>(),
  }
}

export type Chat = ReturnType<typeof createChat>

const key: InjectionKey<Chat> = Symbol('chat')

export function provideChat() {
  const chat = createChat()
  provide(key, chat)
  return chat
}

export const useChat = () => inject(key)!
