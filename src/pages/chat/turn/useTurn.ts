import { shallowReadonly, shallowRef } from 'vue'
import { api } from '@/api'
import { isUnanswered, isUndecided, mayBePaid, outcomeOf } from '@/api/answers'
import { maybePaidText, networkText } from '@/api/failure-words'
import type { ChatReply } from '@/api/records/chat'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, dataOf, listIn, readableReason } from '@/api/replies'
import { paidOrder, type PaidOrder } from '@/composables/paid-order'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { digestOf } from '@/shell/digest'
import type { ChatParts } from '../chat-parts'
import { fetchMessages, readMessages } from '../messages/fetch-messages'
import { isOnItsWay } from '../messages/useMessages'
import { tellFailedTurn } from '../tell-failed-turn'
import { useLookAgain } from '../useLookAgain'
import type { ChatTurn, SentTurn } from './chat-turn'

/** The user says something, and the character answers. */
export function useTurn({ session, messages, typewriter, writing, cost }: ChatParts) {
  const onItsWay = shallowRef<SentTurn>()
  const isWanted = useStillWanted()
  const lookAgain = useLookAgain(session)

  const tellMissingReply = () => showToast('对方暂时没有回复，请稍后再试')

  /** Known by its words: whoever says something else asks for another reply, and need not hear of the last one. */
  const orderOf = (turn: ChatTurn) =>
    paidOrder({
      kind: 'chat_turn',
      subject: digestOf([session.session.value.id, turn]),
      isWanted,
      isHeard: isWanted,
      known: () => onItsWay.value?.after,
    })

  /** It is there, whether or not there is a reply to it. */
  const isStored = (row: Id) => !isOnItsWay({ id: row }) || !messages.has(row)

  function take(row: Id, data: ChatReply) {
    const [own] = readMessages([data.user_message])
    const [reply] = readMessages([data.character_message])
    if (own) messages.change(row, own)
    else void lookAgain((latest) => (messages.joinLatest(latest), isStored(row)))
    if (!reply?.content?.trim()) tellMissingReply()
    else if (messages.append(reply)) typewriter.typeOutReply(reply.id, reply.content)
    session.suggestions.value = listIn(data.suggestions)
    session.takeBalance(data)
  }

  /** False where the service does not say what there is. */
  const lookOnce = () =>
    fetchMessages(session.session.value.id!).then(
      (latest) => (messages.joinLatest(latest), true),
      () => false,
    )

  /** What never left is not looked for, nor what was refused after its page had closed. */
  const mayCome = (row: Id, order: PaidOrder) =>
    isStored(row) || order.isOpen() || order.former() !== undefined

  const waitForTurn = (row: Id, order: PaidOrder) =>
    lookAgain((latest) => {
      messages.joinLatest(latest)
      return (isStored(row) && messages.isAnswered()) || !mayCome(row, order)
    })

  /** Returns whether the message is there, with or without a reply. */
  function takeStored(row: Id) {
    if (!isStored(row)) return false
    if (isWanted() && !messages.isAnswered()) tellMissingReply()
    session.suggestions.value = []
    void session.askBalance()
    return true
  }

  async function settle(row: Id, turn: ChatTurn, order: PaidOrder, outcome?: ApiReply<ChatReply>) {
    const mayBeThere = mayCome(row, order) && isUndecided(outcome)
    // A service that has failed is done with it: nothing comes later. Its reason is believed where nobody can look.
    const isLost = mayBeThere && (isUnanswered(outcome) || (!(await lookOnce()) && mayBePaid(outcome)))
    if (isLost) await waitForTurn(row, order)
    const isOpen = isLost && mayCome(row, order)
    const isThere = mayBeThere ? takeStored(row) : accepted(outcome)
    // A reply may still be on its way.
    if (isLost && isThere && messages.isAnswered()) order.settle()
    if (!isLost) order.answered(isThere)
    if (!isWanted()) return
    onItsWay.value = undefined
    if (accepted(outcome)) return take(row, dataOf(outcome))
    if (isThere) return
    messages.remove([row])
    writing.giveBack(turn)
    const refusal = readableReason(outcome) || '发送失败，已返还预扣字包'
    tellFailedTurn(outcome, isOpen ? maybePaidText : refusal)
  }

  async function sendChatTurn(turn: ChatTurn, order: PaidOrder) {
    onItsWay.value = { ...turn, after: messages.messages.value.at(-1)?.id }
    const row = messages.appendSent(turn)
    writing.clear(turn)
    const { type, content, extra = {} } = turn
    const sent = {
      session_id: session.session.value.id,
      type,
      content,
      extra: JSON.stringify(extra),
      no_tip: cost.isWaived() ? 1 : 0,
    }
    order.leaves()
    await settle(row, turn, order, await outcomeOf(api.sendChatMessage(sent)))
  }

  const findSent = ({ after, ...turn }: SentTurn) => messages.findStored(turn, messages.following(after))

  /** Nobody knew what had come of it, and its page was left. */
  async function resumeTurn(sent: SentTurn) {
    const { after, ...turn } = sent
    const order = orderOf(turn)
    const stored = findSent(sent)
    if (stored && messages.isAnswered()) {
      order.settle()
      return session.askBalance()
    }
    onItsWay.value = { ...turn, after }
    await settle(stored?.id ?? messages.appendSent(turn), turn, order)
  }

  const sentBefore = (turn: ChatTurn, order: PaidOrder): SentTurn | undefined => {
    const former = order.former()
    return former && { ...turn, after: former.known as Id }
  }

  /** Nobody had answered it, and now its reply stands on the screen. */
  function isRead(turn: ChatTurn, order: PaidOrder) {
    const sent = sentBefore(turn, order)
    if (!sent || !messages.hasReply(findSent(sent))) return false
    order.settle()
    return true
  }

  /** Words that were given back as unsent: whoever sees their reply need not pay for another one unawares. */
  function clearRead() {
    const turn = writing.turn.value
    if (turn && isRead(turn, orderOf(turn))) writing.clear(turn)
  }

  /** The same words once more: those that nobody has answered may have arrived since. */
  async function findFormer(turn: ChatTurn, order: PaidOrder) {
    const sent = sentBefore(turn, order)
    if (!sent || isRead(turn, order)) return false
    const isKnown = findSent(sent) !== undefined
    messages.joinLatest(await fetchMessages(session.session.value.id!))
    const stored = findSent(sent)
    // Whoever sees that nobody has answered may want to say it again.
    if (!stored || (isKnown && !messages.hasReply(stored))) return false
    writing.clear(turn)
    void resumeTurn(sent)
    return true
  }

  let asking = false
  async function requestChatSend() {
    const turn = writing.turn.value
    const typed = writing.text.value
    if (!turn || onItsWay.value || asking) return
    asking = true
    const order = orderOf(turn)
    const agree = async () => (await order.mayBegin()) && cost.confirmCost(typed, turn.type === 'image')
    try {
      if (await findFormer(turn, order)) return
      if (await agree()) void sendChatTurn(turn, order)
      else writing.restoreAside()
    } catch (failure) {
      writing.restoreAside()
      tellFailedTurn(failure as ApiReply, readableReason(failure) || networkText)
    } finally {
      asking = false
    }
  }

  return { onItsWay: shallowReadonly(onItsWay), requestChatSend, resumeTurn, clearRead }
}
