import { shallowReadonly, shallowRef } from 'vue'
import { api } from '@/api'
import { isReplyLost, outcomeOf } from '@/api/outcomes'
import { cancelledText } from '@/api/failure-keywords'
import type { ChatMessage, RephrasedMessage } from '@/api/records/chat'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, replyData, isSameId, readableReason, recordOrEmpty } from '@/api/replies'
import { sendPaidRequest } from '@/composables/send-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import type { ChatParts } from '../chat-parts'
import { showReplyFailure } from '../show-reply-failure'
import { useMessagePoll } from '../useMessagePoll'
import { fetchMessages } from './fetch-messages'

const failedText = '重说失败，请重试'

const newTextIn = (reply: ApiReply<RephrasedMessage>) => {
  const { message, content } = isSuccess(reply) ? replyData(reply) : {}
  return String(recordOrEmpty(message).content || content || '').trim()
}

/** Lets the character rephrase one of its replies, for credits. If this fails, the old text is shown again. */
export function useRephrasing({ session, messages, typewriter, costQuestion }: ChatParts) {
  const rephrasingIds = shallowRef<readonly string[]>([])
  const isWanted = useStillWanted()
  const pollMessages = useMessagePoll(session)

  /**
   * Looks for the rephrased text in the chat, after the reply to the rephrase request was lost. Polls for a while if
   * the service may still be working on it.
   */
  async function findNewText(
    message: ChatMessage,
    mayBeRunning: boolean,
  ): Promise<ApiReply<RephrasedMessage> | undefined> {
    const page = () => messages.pageOf(message.id)
    let newText = ''
    const readNewText = (received: ChatMessage[]) => {
      const { content } = received.find(({ id }) => isSameId(id, message.id)) ?? {}
      if (content?.trim() && content !== message.content) newText = content
      return newText !== ''
    }
    if (mayBeRunning) await pollMessages(readNewText, page)
    else readNewText(await fetchMessages(session.chatSession.value.id!, page()))
    if (!newText) return undefined
    void session.loadBalance()
    return { code: 200, data: { content: newText } }
  }

  function showNewText(message: ChatMessage, text: string) {
    messages.change(message.id, { content: text })
    typewriter.typeOutReply(message.id, text)
    showToast('已重新编辑')
  }

  /**
   * `idea` is what the user has typed: how the character should change its reply. Resolves with false if the dialog
   * should keep this text for another try.
   */
  async function rephraseReply(message: ChatMessage, idea: string) {
    const id = String(message.id)
    let isSent = false
    let isResponseLost = false
    const body = { session_id: session.chatSession.value.id, message_id: message.id, idea }
    const request = sendPaidRequest({
      kind: 'rephrased_reply',
      subject: digestOf([id, message.content]),
      isWanted,
      canShowResult: isWanted,
      confirmPrice: () => costQuestion.confirmCost(idea),
      async send(paidRequest) {
        isSent = true
        rephrasingIds.value = [...rephrasingIds.value, id]
        paidRequest.markSent()
        const outcome = await outcomeOf(api.rephraseChatMessage(body))
        isResponseLost = isReplyLost(outcome)
        return outcome
      },
      findResult: () => findNewText(message, isResponseLost),
    })
    const outcome = await outcomeOf(request)
    rephrasingIds.value = rephrasingIds.value.filter((other) => other !== id)
    session.updateBalance(replyData(outcome))

    const newText = newTextIn(outcome)
    const isDeleted = !messages.has(message.id)
    if (isWanted() && !isDeleted) {
      if (newText) showNewText(message, newText)
      else if (outcome.message !== cancelledText)
        showReplyFailure(outcome, (!isSuccess(outcome) && readableReason(outcome)) || failedText)
    }
    // If `isSent` is false, a new text comes from an earlier request, whose response was lost. The user's present
    // `idea` was not used for it. Returning false keeps this idea in the dialog.
    return isDeleted || (isSent && newText !== '')
  }

  return {
    /** The reply for which the rephrase dialog is open. */
    rephrasedReply: shallowRef<ChatMessage>(),
    rephrasingIds: shallowReadonly(rephrasingIds),
    rephraseReply,
  }
}
