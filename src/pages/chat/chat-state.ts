import { inject, provide, ref, type InjectionKey } from 'vue'
import { useLook } from './look/useLook'
import { useMemory } from './memory/useMemory'
import { useDeletion } from './messages/useDeletion'
import { useMessages } from './messages/useMessages'
import { useOlderMessages } from './messages/useOlderMessages'
import { useRephrasing } from './messages/useRephrasing'
import { useTypewriter } from './messages/useTypewriter'
import { useSession } from './session/useSession'
import { useChatImage } from './turn/useChatImage'
import { useCostQuestion } from './turn/useCostQuestion'
import { useTurn } from './turn/useTurn'
import { useWriting } from './turn/useWriting'

/** What lies over the chat. */
export type Panel = 'settings' | 'wallpaper' | 'export' | 'character'

/** What the parts of one chat share, with a member for every subject. */
function createChat() {
  const messages = useMessages()
  const session = useSession(messages)
  const typewriter = useTypewriter()
  const writing = useWriting()
  const cost = useCostQuestion(session)
  const parts = { session, messages, typewriter, writing, cost }

  return {
    ...parts,
    turn: useTurn(parts),
    image: useChatImage(writing),
    older: useOlderMessages(session, messages),
    rephrasing: useRephrasing(parts),
    deletion: useDeletion(parts),
    memory: useMemory(session),
    look: useLook(session),
    panel: ref<Panel>(),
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
