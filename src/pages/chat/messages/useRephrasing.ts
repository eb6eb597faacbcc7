import { shallowReadonly, shallowRef } from 'vue'
import { api } from '@/api'
import { isUnanswered, outcomeOf } from '@/api/answers'
import { cancelledText } from '@/api/failure-words'
import type { ChatMessage, OtherWords } from '@/api/records/chat'
import type { ApiReply } from '@/api/records/reply'
import { accepted, dataOf, isSameId, readableReason, recordIn } from '@/api/replies'
import { askOnce } from '@/composables/ask-once'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import type { ChatParts } from '../chat-parts'
import { tellFailedTurn } from '../tell-failed-turn'
import { useLookAgain } from '../useLookAgain'
import { fetchMessages } from './fetch-messages'

const failedText = '重说失败，请重试'

const textIn = (reply: ApiReply<OtherWords>) => {
  const { message, content } = accepted(reply) ? dataOf(reply) : {}
  return String(recordIn(message).content || content || '').trim()
}

/** The character says something once more, in other words. The old ones stay until the new ones are there. */
export function useRephrasing({ session, messages, typewriter, cost }: ChatParts) {
  const running = shallowRef<readonly string[]>([])
  const isWanted = useStillWanted()
  const lookAgain = useLookAgain(session)

  /** Other words than those that are shown: looked for once, and for a while where they may still be on their way. */
  async function findText(message: ChatMessage, mayCome: boolean): Promise<ApiReply<OtherWords> | undefined> {
    const page = () => messages.pageOf(message.id)
    let text = ''
    const isThere = (found: ChatMessage[]) => {
      const { content } = found.find(({ id }) => isSameId(id, message.id)) ?? {}
      if (content?.trim() && content !== message.content) text = content
      return text !== ''
    }
    if (mayCome) await lookAgain(isThere, page)
    else isThere(await fetchMessages(session.session.value.id!, page()))
    if (!text) return undefined
    void session.askBalance()
    return { code: 200, data: { content: text } }
  }

  function show(message: ChatMessage, text: string) {
    messages.change(message.id, { content: text })
    typewriter.typeOutReply(message.id, text)
    showToast('已重新编辑')
  }

  /** Resolves with whether the idea is done with. */
  async function requestRephrase(message: ChatMessage, idea: string) {
    const id = String(message.id)
    let isSent = false
    let isLost = false
    const request = { session_id: session.session.value.id, message_id: message.id, idea }
    const asked = askOnce({
      kind: 'rephrased_reply',
      subject: digestOf([id, message.content]),
      isWanted,
      isHeard: isWanted,
      agree: () => cost.confirmCost(idea),
      async ask(order) {
        isSent = true
        running.value = [...running.value, id]
        order.leaves()
        const outcome = await outcomeOf(api.rephraseChatMessage(request))
        isLost = isUnanswered(outcome)
        return outcome
      },
      find: () => findText(message, isLost),
    })
    const outcome = await outcomeOf(asked)
    running.value = running.value.filter((other) => other !== id)
    session.takeBalance(dataOf(outcome))

    const text = textIn(outcome)
    const isGone = !messages.has(message.id)
    if (isWanted() && !isGone) {
      if (text) show(message, text)
      else if (outcome.message !== cancelledText)
        tellFailedTurn(outcome, (!accepted(outcome) && readableReason(outcome)) || failedText)
    }
    // What was found had been asked for before.
    return isGone || (isSent && text !== '')
  }

  return {
    /** The reply that is to be said again. */
    target: shallowRef<ChatMessage>(),
    running: shallowReadonly(running),
    requestRephrase,
  }
}
