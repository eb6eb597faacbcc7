import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import type { ChatMessageRow, ChatRow } from '../rows.ts'
import { greetingOf, firstChatTurns } from './talk.ts'

const betweenTurns = 9 * 60
const readingTime = 40

/**
 * Returns the messages of a chat: a greeting, a question, and the reply that the list of chats shows. The first chat
 * also has a long history.
 */
function messagesIn(chat: ChatRow): ChatMessageRow[] {
  const turns = [...(chat.id === 1 ? firstChatTurns : []), ['在想什么？', chat.last_message]]
  const end = Date.parse(`${chat.last_message_at.replace(' ', 'T')}+08:00`) / 1000
  const row = (turn: number, role: ChatMessageRow['role'], content: string) => ({
    id: 0,
    chat_id: chat.id,
    turn,
    role,
    type: 'text' as const,
    content,
    extra: {},
    created_at: Math.round(end - (turns.length - turn) * betweenTurns - (role === 'user' ? readingTime : 0)),
    is_greeting: turn === 0,
  })
  return [
    row(0, 'character', greetingOf(chat.character_id)),
    ...turns.flatMap(([question, reply], index) => [
      row(index + 1, 'user', question),
      row(index + 1, 'character', reply),
    ]),
  ]
}

export const seedChatMessages = (chats: Table<ChatRow>) =>
  tableOf(
    rowsOf(chats)
      .filter(({ last_message }) => last_message)
      .flatMap(messagesIn)
      .map((message, index) => ({ ...message, id: index + 1 })),
  )
