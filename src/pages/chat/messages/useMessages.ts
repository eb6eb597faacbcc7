import { shallowReadonly, shallowRef } from 'vue'
import type { ChatMessage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import type { UserMessage } from '../composer/user-message'
import { messagesPerPage } from './fetch-messages'
import { mergeMessages } from './merge-messages'

const temporaryIdPrefix = 'temp-'
/** A message of the user that is already shown, but has no id of the service yet. */
export const isPending = ({ id }: Pick<ChatMessage, 'id'>) => String(id).startsWith(temporaryIdPrefix)

/** The loaded messages of a chat, oldest first. A message stays the same object until it changes. */
export function useMessages() {
  const list = shallowRef<readonly ChatMessage[]>([])
  /**
   * The ids of removed messages. `merge` ignores these messages, because a request that was sent before the deletion
   * may still return them.
   */
  const deletedIds = new Set<string>()

  const indexOf = (id: Id) => list.value.findIndex((message) => isSameId(message.id, id))
  const has = (id: Id) => indexOf(id) >= 0
  /** The page on which the service lists this message. Page 1 holds the latest messages. */
  const pageOf = (id: Id) => Math.floor((list.value.length - 1 - indexOf(id)) / messagesPerPage) + 1

  /** Adds the received messages to the list. Returns how many of them were not in the list before. */
  function merge(received: readonly ChatMessage[]) {
    const lengthBefore = list.value.length
    list.value = mergeMessages(
      list.value,
      received.filter(({ id }) => !deletedIds.has(String(id))),
    )
    return list.value.length - lengthBefore
  }

  /** The messages that follow the one with this id, or all if that message is missing. */
  const messagesAfter = (id: Id = '', among = list.value) =>
    among.slice(among.findIndex((message) => isSameId(message.id, id)) + 1)

  const findUserMessage = (wanted: Partial<UserMessage>, among: readonly ChatMessage[]) =>
    among.find(
      ({ role, type, content }) => role === 'user' && type === wanted.type && content === wanted.content,
    )

  const isLatestAnswered = () => list.value.at(-1)?.role !== 'user'
  const hasReply = (message?: ChatMessage) =>
    message !== undefined && messagesAfter(message.id).some(({ role }) => role !== 'user')

  /**
   * Adds the latest messages from the service to the list. If a message that is still being sent is among them, it
   * gets its id from the service.
   */
  function mergeLatest(received: readonly ChatMessage[]) {
    for (const pending of list.value.filter(isPending)) {
      // Look for the pending message among the received ones by its text. The user may have sent the same text
      // before, so only search the messages that are new in the chat.
      const confirmedBefore = list.value
        .slice(0, indexOf(pending.id))
        .filter((message) => !isPending(message))
      const newMessages = messagesAfter(confirmedBefore.at(-1)?.id, received).filter(({ id }) => !has(id))
      const stored = findUserMessage(pending as UserMessage, newMessages)
      if (stored) change(pending.id, stored)
    }
    merge(received)
  }

  function change(id: Id, fields: Partial<ChatMessage>) {
    list.value = list.value.map((message) =>
      isSameId(message.id, id)
        ? { ...message, ...fields, extra: { ...message.extra, ...fields.extra } }
        : message,
    )
  }

  /** Returns false if the message is already in the list. */
  function append(message: ChatMessage) {
    if (has(message.id)) return false
    list.value = [...list.value, message]
    return true
  }

  /** Adds a message that is still being sent. Returns its temporary id. */
  function appendPending(message: UserMessage): Id {
    const now = new Date()
    const id = `${temporaryIdPrefix}${now.getTime()}`
    append({ id, role: 'user', ...message, created_at: now.toISOString() })
    return id
  }

  function remove(ids: readonly Id[]) {
    const removedIds = ids.map(String)
    removedIds.forEach((id) => deletedIds.add(id))
    list.value = list.value.filter(({ id }) => !removedIds.includes(String(id)))
  }

  return {
    list: shallowReadonly(list),
    indexOf,
    pageOf,
    merge,
    mergeLatest,
    findUserMessage,
    messagesAfter,
    has,
    isLatestAnswered,
    hasReply,
    append,
    appendPending,
    change,
    remove,
  }
}

export type Messages = ReturnType<typeof useMessages>
