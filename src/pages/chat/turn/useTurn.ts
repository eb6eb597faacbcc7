import { shallowReadonly, shallowRef } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, listIn, readableReason, recordIn } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import type { ChatParts } from '../chat-parts'
import { readMessages } from '../messages/fetch-messages'
import { tellFailedTurn } from '../tell-failed-turn'
import { useLookAgain } from '../useLookAgain'
import type { ChatTurn, SentTurn } from './chat-turn'

/** The user says something, and the character answers. */
export function useTurn({ session, messages, typewriter, writing, cost }: ChatParts) {
  const onItsWay = shallowRef<SentTurn>()
  const isWanted = useStillWanted()
  const lookAgain = useLookAgain(session)

  const tellMissingReply = () => showToast('对方暂时没有回复，请稍后再试')

  function take(row: Id, turn: ChatTurn, data: Record<string, any>) {
    const [own] = readMessages([data.user_message])
    const [reply] = readMessages([data.character_message])
    if (own) messages.change(row, { ...own, extra: { ...turn.extra, ...own.extra } })
    if (!reply?.content?.trim()) tellMissingReply()
    else if (messages.append(reply)) typewriter.typeOutReply(reply.id, reply.content)
    session.suggestions.value = listIn(data.suggestions)
    session.takeBalance(data)
  }

  /** Resolves with whether the message is there, with or without a reply. */
  async function findTurn() {
    const end = await lookAgain((latest) => {
      messages.joinLatest(latest)
      return messages.isAnswered()
    })
    if (messages.isSending()) return false
    if (end === 'limit') tellMissingReply()
    session.suggestions.value = []
    void session.askBalance()
    return true
  }

  async function settle(row: Id, turn: ChatTurn, outcome?: ApiReply) {
    const isThere = accepted(outcome) || (isUnanswered(outcome) && (await findTurn()))
    if (!isWanted()) return
    onItsWay.value = undefined
    if (accepted(outcome)) return take(row, turn, recordIn(outcome!.data ?? outcome))
    if (isThere) return
    messages.remove([row])
    writing.giveBack(turn)
    tellFailedTurn(outcome, readableReason(outcome) || '发送失败，已返还预扣字包')
  }

  async function sendChatTurn(turn: ChatTurn) {
    onItsWay.value = { ...turn, after: messages.messages.value.at(-1)?.id }
    const row = messages.appendSent(turn, writing.text.value.trim().length)
    writing.clear()
    const { type, content, extra = {} } = turn
    const sent = {
      session_id: session.session.value.id,
      type,
      content,
      extra: JSON.stringify(extra),
      no_tip: cost.isWaived() ? 1 : 0,
    }
    await settle(row, turn, await api.sendChatMessage(sent).catch((failure) => failure))
  }

  /** The page was left before anybody knew what had come of it. */
  async function resumeTurn({ after, ...turn }: SentTurn) {
    const stored = messages.findStored(turn, messages.following(after))
    if (stored && messages.isAnswered()) return
    onItsWay.value = { ...turn, after }
    await settle(stored?.id ?? messages.appendSent(turn), turn)
  }

  async function requestChatSend() {
    const turn = writing.turn.value
    if (!turn || onItsWay.value || cost.question.value) return
    if (await cost.confirmCost(writing.text.value, turn.type === 'image')) await sendChatTurn(turn)
    else writing.restoreAside()
  }

  return { onItsWay: shallowReadonly(onItsWay), requestChatSend, sendChatTurn, resumeTurn }
}
