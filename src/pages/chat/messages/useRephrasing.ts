import { shallowReadonly, shallowRef } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { ChatMessage } from '@/api/records/chat'
import { accepted, recordIn } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import type { ChatParts } from '../chat-parts'
import { tellFailedTurn } from '../tell-failed-turn'
import { useLookAgain } from '../useLookAgain'

const textIn = (reply: any): string => {
  const { message, content } = recordIn(accepted(reply) && (reply.data ?? reply))
  return String(recordIn(message).content || content || '').trim()
}

/** The character says something once more, in other words. The old ones stay until the new ones are there. */
export function useRephrasing({ session, messages, typewriter, cost }: ChatParts) {
  const running = shallowRef<readonly string[]>([])
  /** What was asked for in vain, by message. */
  const ideas = new Map<string, string>()
  const isWanted = useStillWanted()
  const lookAgain = useLookAgain(session)

  /** Without an answer it may be there all the same. */
  async function findText(message: ChatMessage) {
    let text = ''
    const isThere = (found: ChatMessage[]) => {
      const { content } = found.find(({ id }) => String(id) === String(message.id)) ?? {}
      if (content?.trim() && content !== message.content) text = content
      return text !== ''
    }
    await lookAgain(isThere, () => messages.pageOf(message.id))
    return text
  }

  async function rephraseReply(message: ChatMessage, idea: string) {
    const id = String(message.id)
    running.value = [...running.value, id]
    const request = { session_id: session.session.value.id, message_id: message.id, idea }
    const outcome = await api.rephraseChatMessage(request).catch((failure) => failure)
    const text = textIn(outcome) || (isUnanswered(outcome) ? await findText(message) : '')
    if (!isWanted()) return
    running.value = running.value.filter((other) => other !== id)
    if (!text) return tellFailedTurn(outcome, '重说失败，请重试')
    ideas.delete(id)
    messages.change(message.id, { content: text })
    typewriter.typeOutReply(message.id, text)
    if (accepted(outcome)) session.takeBalance(recordIn(outcome.data))
    else void session.askBalance()
    showToast('已重新编辑')
  }

  /** What was asked for comes back until the reply has followed it. */
  async function requestRephrase(message: ChatMessage, idea: string) {
    ideas.set(String(message.id), idea)
    if (await cost.confirmCost(idea)) await rephraseReply(message, idea)
  }

  return {
    /** The reply that is to be said again. */
    target: shallowRef<ChatMessage>(),
    running: shallowReadonly(running),
    ideaFor: ({ id }: ChatMessage) => ideas.get(String(id)) ?? '',
    requestRephrase,
    rephraseReply,
  }
}
