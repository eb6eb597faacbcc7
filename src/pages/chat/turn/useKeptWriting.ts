import { useUnsaved } from '@/composables/useUnsaved'
import type { Chat } from '../chat-state'
import type { SentTurn } from './chat-turn'

interface Kept {
  text: string
  /** What nobody had answered when the page was left. */
  turn?: SentTurn
}

/** What was written and not sent is there again when the chat is opened the next time. */
export function useKeptWriting({ session, writing, turn }: Chat) {
  const kept = useUnsaved<Kept>('chat_writing', String(session.characterId.value), () => {
    const text = writing.own()
    const onItsWay = turn.onItsWay.value
    return text || onItsWay ? { text, turn: onItsWay } : null
  })
  const found = kept.read()
  writing.text.value ||= found?.text ?? ''
  turn.clearRead()
  if (found?.turn) void turn.resumeTurn(found.turn)
  kept.start()
}
