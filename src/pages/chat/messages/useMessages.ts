import { shallowReadonly, shallowRef } from 'vue'
import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import type { ChatTurn } from '../turn/chat-turn'
import { messagesPerPage } from './fetch-messages'
import { joinMessages } from './join-messages'

const sentId = 'temp-'
/** Shown already, but not yet named by the service. */
export const isOnItsWay = ({ id }: Pick<ChatMessage, 'id'>) => String(id).startsWith(sentId)

/** The messages of a chat, the oldest first. Each stays the same record until it changes. */
export function useMessages() {
  const messages = shallowRef<readonly ChatMessage[]>([])
  /** Pages that were asked for before a deletion may still bring them. */
  const deleted = new Set<string>()

  const placeOf = (id: Id) => messages.value.findIndex((message) => isSameId(message.id, id))
  const has = (id: Id) => placeOf(id) >= 0
  /** Where the service has it: the latest are on the first page. */
  const pageOf = (id: Id) => Math.floor((messages.value.length - 1 - placeOf(id)) / messagesPerPage) + 1

  /** Returns how many of them are new. */
  function join(received: readonly ChatMessage[]) {
    const before = messages.value.length
    messages.value = joinMessages(
      messages.value,
      received.filter(({ id }) => !deleted.has(String(id))),
    )
    return messages.value.length - before
  }

  /** All of them where that one is not among them. */
  const following = (id: Id = '', among = messages.value) =>
    among.slice(among.findIndex((message) => isSameId(message.id, id)) + 1)

  /** A message of the user that says this. */
  const findStored = (turn: Partial<ChatTurn>, among: readonly ChatMessage[]) =>
    among.find(({ role, type, content }) => role === 'user' && type === turn.type && content === turn.content)

  const isAnswered = () => messages.value.at(-1)?.role !== 'user'
  /** Also where the user has said more since. */
  const hasReply = (message?: ChatMessage) =>
    message !== undefined && following(message.id).some(({ role }) => role !== 'user')

  /** The latest ones, which may hold what is on its way: each stands behind what was said before it. */
  function joinLatest(received: readonly ChatMessage[]) {
    for (const sent of messages.value.filter(isOnItsWay)) {
      const before = messages.value.slice(0, placeOf(sent.id)).filter((message) => !isOnItsWay(message))
      const fresh = following(before.at(-1)?.id, received).filter(({ id }) => !has(id))
      const stored = findStored(sent as ChatTurn, fresh)
      if (stored) change(sent.id, stored)
    }
    join(received)
  }

  function change(id: Id, fields: Partial<ChatMessage>) {
    messages.value = messages.value.map((message) =>
      isSameId(message.id, id)
        ? { ...message, ...fields, extra: { ...message.extra, ...fields.extra } }
        : message,
    )
  }

  /** False when it is there already. */
  function append(message: ChatMessage) {
    if (has(message.id)) return false
    messages.value = [...messages.value, message]
    return true
  }

  function appendSent(turn: ChatTurn): Id {
    const now = new Date()
    const id = `${sentId}${now.getTime()}`
    append({ id, role: 'user', ...turn, created_at: now.toISOString() })
    return id
  }

  function remove(ids: readonly Id[]) {
    const gone = ids.map(String)
    gone.forEach((id) => deleted.add(id))
    messages.value = messages.value.filter(({ id }) => !gone.includes(String(id)))
  }

  return {
    messages: shallowReadonly(messages),
    placeOf,
    pageOf,
    join,
    joinLatest,
    findStored,
    following,
    has,
    isAnswered,
    hasReply,
    append,
    appendSent,
    change,
    remove,
  }
}

export type Messages = ReturnType<typeof useMessages>
