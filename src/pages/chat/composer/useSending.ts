import { shallowReadonly, shallowRef } from 'vue'
import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown, mayBeCharged, outcomeOf } from '@/api/outcomes'
import { maybeChargedText, networkText } from '@/api/failure-keywords'
import type { ChatReply } from '@/api/records/chat'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, replyData, listOrEmpty, readableReason } from '@/api/replies'
import { createPaidRequest, type PaidRequest } from '@/composables/create-paid-request'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import type { ChatParts } from '../chat-parts'
import { fetchMessages, readMessages } from '../messages/fetch-messages'
import { isPending } from '../messages/useMessages'
import { showReplyFailure } from '../show-reply-failure'
import { useMessagePoll } from '../useMessagePoll'
import type { PendingMessage, UserMessage } from './user-message'

/** Sends the user's messages, which costs credits, and shows the character's replies. */
export function useSending({ session, messages, typewriter, draft, costQuestion }: ChatParts) {
  const pendingMessage = shallowRef<PendingMessage>()
  const isWanted = useStillWanted()
  const pollMessages = useMessagePoll(session)

  const showMissingReply = () => showToast('对方暂时没有回复，请稍后再试')

  /** The device remembers a request without a reply, so that nobody pays twice for the same message by mistake. */
  const newPaidRequest = (message: UserMessage) =>
    createPaidRequest({
      kind: 'chat_turn',
      subject: digestOf([session.chatSession.value.id, message]),
      isWanted,
      canShowResult: isWanted,
      snapshot: () => pendingMessage.value?.after,
    })

  /**
   * Whether the service has stored the message. The message then has an id of the service, and its temporary id is
   * gone.
   */
  const isStored = (id: Id) => !isPending({ id }) || !messages.has(id)

  function showReply(id: Id, data: ChatReply) {
    const [userMessage] = readMessages([data.user_message])
    const [reply] = readMessages([data.character_message])
    if (userMessage) messages.change(id, userMessage)
    else
      void pollMessages((latest) => {
        messages.mergeLatest(latest)
        return isStored(id)
      })
    if (!reply?.content?.trim()) showMissingReply()
    else if (messages.append(reply)) typewriter.typeOutReply(reply.id, reply.content)
    session.suggestedReplies.value = listOrEmpty(data.suggestions)
    session.updateBalance(data)
  }

  const loadLatest = () =>
    fetchMessages(session.chatSession.value.id!).then(
      (latest) => {
        messages.mergeLatest(latest)
        return true
      },
      () => false,
    )

  /**
   * Whether the service may have stored the message. Either the message already has an id of the service, or a
   * request that sent it still has no reply.
   */
  const mayBeStored = (id: Id, paidRequest: PaidRequest) =>
    isStored(id) || paidRequest.isPending() || paidRequest.oldestPending() !== undefined

  const waitForReply = (id: Id, paidRequest: PaidRequest) =>
    pollMessages((latest) => {
      messages.mergeLatest(latest)
      return (isStored(id) && messages.isLatestAnswered()) || !mayBeStored(id, paidRequest)
    })

  /**
   * Call this if it is unclear whether a message was sent. If the service has stored the message, updates the chat
   * and returns true.
   */
  function finishIfStored(id: Id) {
    if (!isStored(id)) return false
    if (isWanted() && !messages.isLatestAnswered()) showMissingReply()
    session.suggestedReplies.value = []
    void session.loadBalance()
    return true
  }

  /**
   * Shows the character's reply, or puts the message back into the draft if it was not sent. If `outcome` does not
   * tell whether the service has stored the message, the app looks for the message in the latest messages of the
   * chat.
   */
  async function finishSending(
    id: Id,
    message: UserMessage,
    paidRequest: PaidRequest,
    outcome?: ApiReply<ChatReply>,
  ) {
    const isUnclear = mayBeStored(id, paidRequest) && isOutcomeUnknown(outcome)
    // After an error response, the service no longer works on the message. So it is enough to load the latest
    // messages once, to see whether this one was stored. After a lost response, `waitForReply` loads them again and
    // again.
    const isStillUnclear =
      isUnclear && (isReplyLost(outcome) || (!(await loadLatest()) && mayBeCharged(outcome)))
    if (isStillUnclear) await waitForReply(id, paidRequest)
    const mayStillArrive = isStillUnclear && mayBeStored(id, paidRequest)
    const isSent = isUnclear ? finishIfStored(id) : isSuccess(outcome)
    // If the service has neither confirmed nor refused the message, its request stays pending until the character's
    // reply is in the chat.
    if (isStillUnclear && isSent && messages.isLatestAnswered()) paidRequest.clearPending()
    if (!isStillUnclear) paidRequest.markReplied(isSent)
    if (!isWanted()) return
    pendingMessage.value = undefined
    if (isSuccess(outcome)) return showReply(id, replyData(outcome))
    if (isSent) return
    messages.remove([id])
    draft.restoreUnsent(message)
    const refusal = readableReason(outcome) || '发送失败，已返还预扣字包'
    showReplyFailure(outcome, mayStillArrive ? maybeChargedText : refusal)
  }

  async function sendChatTurn(message: UserMessage, paidRequest: PaidRequest) {
    pendingMessage.value = { ...message, after: messages.list.value.at(-1)?.id }
    const id = messages.appendPending(message)
    draft.clearSent(message)
    const { type, content, extra = {} } = message
    const body = {
      session_id: session.chatSession.value.id,
      type,
      content,
      extra: JSON.stringify(extra),
      no_tip: costQuestion.isQuestionOff() ? 1 : 0,
    }
    paidRequest.markSent()
    await finishSending(id, message, paidRequest, await outcomeOf(api.sendChatMessage(body)))
  }

  const findInList = ({ after, ...message }: PendingMessage) =>
    messages.findUserMessage(message, messages.messagesAfter(after))

  /**
   * Waits for the character's reply to a message that was sent earlier and is still pending. Does not send it again.
   */
  async function resumeSending(pending: PendingMessage) {
    const { after, ...message } = pending
    const paidRequest = newPaidRequest(message)
    const stored = findInList(pending)
    if (stored && messages.isLatestAnswered()) {
      paidRequest.clearPending()
      return session.loadBalance()
    }
    pendingMessage.value = { ...message, after }
    await finishSending(stored?.id ?? messages.appendPending(message), message, paidRequest)
  }

  /** An earlier attempt to send the same message, if the service never answered it. */
  const findEarlierAttempt = (message: UserMessage, paidRequest: PaidRequest): PendingMessage | undefined => {
    const earlierRequest = paidRequest.oldestPending()
    return earlierRequest && { ...message, after: earlierRequest.known as Id }
  }

  /**
   * If the character has replied to an earlier attempt to send this message, marks that attempt as answered and returns
   * true.
   */
  function clearPendingIfAnswered(message: UserMessage, paidRequest: PaidRequest) {
    const attempt = findEarlierAttempt(message, paidRequest)
    if (!attempt || !messages.hasReply(findInList(attempt))) return false
    paidRequest.clearPending()
    return true
  }

  /**
   * Empties the draft if its message was already sent: the service's response was lost, but the character has
   * replied. Otherwise the user might send the message again, and pay twice.
   */
  function clearAnsweredDraft() {
    const message = draft.message.value
    if (message && clearPendingIfAnswered(message, newPaidRequest(message))) draft.clearSent(message)
  }

  /**
   * The user may have sent the same message before, without getting a response. If the service has stored that
   * message, this function waits for the character's reply to it and returns true. If it returns false, the message
   * has to be sent.
   */
  async function resumeEarlierAttempt(message: UserMessage, paidRequest: PaidRequest) {
    const attempt = findEarlierAttempt(message, paidRequest)
    // If the character has already replied to the earlier message, the user wants to send the same text once more.
    if (!attempt || clearPendingIfAnswered(message, paidRequest)) return false
    const wasInList = findInList(attempt) !== undefined
    messages.mergeLatest(await fetchMessages(session.chatSession.value.id!))
    const stored = findInList(attempt)
    // If the service has not stored the earlier message, send it again. If the user could already see it in the chat,
    // without a reply, they repeat it on purpose: send it too.
    if (!stored || (wasInList && !messages.hasReply(stored))) return false
    draft.clearSent(message)
    void resumeSending(attempt)
    return true
  }

  let isPreparing = false
  /** Sends the draft once the user has agreed to the cost. */
  async function requestChatSend() {
    const message = draft.message.value
    const text = draft.text.value
    if (!message || pendingMessage.value || isPreparing) return
    isPreparing = true
    const paidRequest = newPaidRequest(message)
    const confirmRetryAndCost = async () =>
      (await paidRequest.confirmRetry()) && costQuestion.confirmCost(text, message.type === 'image')
    try {
      if (await resumeEarlierAttempt(message, paidRequest)) return
      if (await confirmRetryAndCost()) void sendChatTurn(message, paidRequest)
      else draft.restoreReplacedText()
    } catch (failure) {
      draft.restoreReplacedText()
      showReplyFailure(failure as ApiReply, readableReason(failure) || networkText)
    } finally {
      isPreparing = false
    }
  }

  return {
    pendingMessage: shallowReadonly(pendingMessage),
    requestChatSend,
    resumeSending,
    clearAnsweredDraft,
  }
}
