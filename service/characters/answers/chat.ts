import { ok, pageOf, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, searchRows, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { keepPicture, pictureIn } from '../../core/uploads.ts'
import { traitLabel } from '../../discover/traits.ts'
import { changeCredits } from '../../money/money.ts'
import { memoriesOf } from '../memories.ts'
import { deleteMessages } from '../messages.ts'
import { paintTranscript, writeTranscript } from '../transcript.ts'
import type { ChatMessageRow, ChatRow, OcCharacterRow } from '../rows.ts'
import { newChat } from '../seed/chats.ts'
import { greetingOf, replyInsteadOf, replyAt, suggestionsAt } from '../seed/talk.ts'

/**
 * Before a character replies, the service reserves `replyDeposit` credits. They also cover a user's message that
 * costs up to `coveredCredits`. For a more expensive message, its whole price is reserved in addition.
 */
const coveredCredits = 1000
const replyDeposit = 1000
const pictureCredits = 1000

function chatOf({ store, user, body, query }: Call): ChatRow {
  const chat = store.chats[body.session_id ?? query.session_id]
  if (chat?.user_id !== user.id) throw new Refusal('会话不存在', 404)
  if (!store.ocCharacters[chat.character_id]) throw new Refusal('角色不存在或已被删除', 404)
  return chat
}

/**
 * Returns the messages of a chat, the oldest first. Sorted by turn, because the greeting (turn 0) may be added after
 * the user's first message.
 */
const messagesIn = ({ store }: Call, chat: ChatRow) =>
  rowsOf(store.chatMessages)
    .filter(({ chat_id }) => chat_id === chat.id)
    .sort((one, other) => one.turn - other.turn || one.id - other.id)

/** Returns a page of messages in reading order. Page 1 holds the newest ones. */
function latestMessages(call: Call, chat: ChatRow, query: Record<string, string>) {
  const { list, ...page } = pageOf(messagesIn(call, chat).reverse(), query)
  return { list: list.reverse(), ...page }
}

/** Sets the text that the list of chats shows for a chat. Call this after each change of its messages. */
function updatePreview(call: Call, chat: ChatRow) {
  const last = messagesIn(call, chat).at(-1)
  chat.last_message = last?.type === 'image' ? '[图片]' : (last?.content ?? '')
}

type NewMessage = Pick<ChatMessageRow, 'turn' | 'role' | 'content'> & Partial<ChatMessageRow>

function addMessage(call: Call, chat: ChatRow, message: NewMessage) {
  chat.last_message_at = timeText()
  const added = addRow(call.store.chatMessages, {
    chat_id: chat.id,
    type: 'text',
    extra: {},
    created_at: Math.floor(Date.now() / 1000),
    is_greeting: message.turn === 0,
    ...message,
  })
  updatePreview(call, chat)
  return added
}

/**
 * Called when the app loads the messages of a chat. In a new chat, the greeting is only added after a few such
 * requests, to simulate the time that AI needs to write it.
 */
function pollGreeting(call: Call, chat: ChatRow) {
  if (!chat.greeting_in || --chat.greeting_in) return
  addMessage(call, chat, { turn: 0, role: 'character', content: greetingOf(chat.character_id) })
}

/**
 * Reserves credits before the reply is written, and corrects the balance to the actual price afterwards. The price is
 * that of the user's message, plus one credit for each letter of the reply.
 */
function chargeReply({ store, user }: Call, messageCredits: number, writeReply: () => string) {
  const reserved = messageCredits > coveredCredits ? messageCredits + replyDeposit : replyDeposit
  if (user.word_count < reserved) throw new Refusal('字包余额不足，请先购买字包', 402)
  changeCredits(store, user, -reserved, '角色对话预扣')
  const content = writeReply()
  changeCredits(store, user, reserved - messageCredits - content.length, '角色对话结算')
  return content
}

function messageOf(call: Call): ChatMessageRow {
  const message = call.store.chatMessages[call.body.message_id]
  if (message?.chat_id !== chatOf(call).id) throw new Refusal('消息不存在或已被删除', 404)
  return message
}

function memoryOf({ store }: Call, { character_id }: ChatRow, type: unknown, id: unknown) {
  const memory = memoriesOf(store, character_id, type).find((one) => one.id === Number(id))
  if (!memory) throw new Refusal('时刻不存在或已被删除', 404)
  return memory
}

const settingsForNewWallpaper = ({ font_scale = 1, dialogue_action = 1 }: ChatRow['ui']) => ({
  font_scale,
  dialogue_action,
})

const snapshotOf = ({ store }: Call, { character_id, moment_type, moment_id }: ChatRow) => ({
  moment_title: memoriesOf(store, character_id, moment_type).find(({ id }) => id === moment_id)?.title ?? '',
})

const withTraitLabels = (character: OcCharacterRow) => ({
  ...character,
  gender_label: traitLabel('gender', character.gender),
  race_name: traitLabel('race_code', character.race_code),
})

function openChat(call: Call): ChatRow {
  const { store, user, body } = call
  const character_id = Number(body.character_id)
  if (!store.ocCharacters[character_id]) throw new Refusal('角色不存在或已被删除', 404)
  const existingChat = rowsOf(store.chats).find(
    (chat) => chat.user_id === user.id && chat.character_id === character_id,
  )
  if (existingChat) return existingChat
  return addRow(store.chats, {
    user_id: user.id,
    character_id,
    last_message: '',
    last_message_at: timeText(),
    greeting_in: store.greetingPolls,
    ...newChat(),
  })
}

export const chat: Endpoint = {
  get_or_create_session: (call) => {
    const { store, user, body } = call
    const session = openChat(call)
    if (body.source !== 'start' && Number(body.source_id)) {
      const memory = memoryOf(call, session, body.source, body.source_id)
      Object.assign(session, { moment_type: memory.type, moment_id: memory.id })
    }
    const { list } = latestMessages(call, session, {})
    return ok({
      session,
      character: withTraitLabels(store.ocCharacters[session.character_id]),
      snapshot: snapshotOf(call, session),
      messages: list,
      suggestions: list.length ? suggestionsAt(list.at(-1)!.turn) : [],
      word_balance: user.word_count,
      generating: session.greeting_in > 0,
      user_avatar: user.avatar,
    })
  },

  get_messages: (call) => {
    const session = chatOf(call)
    pollGreeting(call, session)
    return ok(latestMessages(call, session, call.query))
  },

  send_message: (call) => {
    const { user, body } = call
    const session = chatOf(call)
    const type = body.type === 'image' ? 'image' : 'text'
    const extra = JSON.parse(body.extra || '{}')
    const credits =
      type === 'image' ? pictureCredits + String(extra.caption ?? '').length : body.content.length
    const turn = 1 + Math.max(0, ...messagesIn(call, session).map((message) => message.turn))
    const reply = chargeReply(call, credits, () => replyAt(turn))
    const user_message = addMessage(call, session, { turn, role: 'user', type, content: body.content, extra })
    const character_message = addMessage(call, session, { turn, role: 'character', content: reply })
    return ok({
      user_message,
      character_message,
      suggestions: suggestionsAt(turn),
      word_balance: user.word_count,
    })
  },

  rephrase_message: (call) => {
    const { user, body } = call
    const message = messageOf(call)
    message.content = chargeReply(call, String(body.idea ?? '').length, () => replyInsteadOf(message.content))
    updatePreview(call, chatOf(call))
    return ok({ message, word_balance: user.word_count })
  },

  delete_message: (call) => {
    const { store } = call
    const { chat_id, turn, is_greeting } = messageOf(call)
    if (is_greeting) throw new Refusal('开场白不能删除')
    const exchange = rowsOf(store.chatMessages).filter((row) => row.chat_id === chat_id && row.turn === turn)
    for (const { id } of exchange) delete store.chatMessages[id]
    updatePreview(call, store.chats[chat_id])
    return ok({ deleted_ids: exchange.map(({ id }) => id) }, '已删除')
  },
  clear_messages: (call) => {
    const chat = chatOf(call)
    deleteMessages(call.store, chat)
    updatePreview(call, chat)
    return ok()
  },

  list_moments: (call) => {
    const { store, query } = call
    const all = memoriesOf(store, Number(query.character_id), query.tab).filter(
      ({ kind }) => !query.filter_type || kind === query.filter_type,
    )
    const rows = searchRows(all, query.keyword, ({ title, subtitle }) => [title, subtitle]).sort(
      (one, other) => other.created_at.localeCompare(one.created_at),
    )
    return ok(pageOf(query.sort === 'oldest' ? rows.reverse() : rows, query))
  },
  switch_moment: (call) => {
    const session = chatOf(call)
    const { moment_type, moment_id } = call.body
    if (moment_type !== 'none') memoryOf(call, session, moment_type, moment_id)
    Object.assign(session, { moment_type, moment_id: Number(moment_id) })
    return ok({ session, snapshot: snapshotOf(call, session) })
  },

  get_session_ui: (call) => ok({ ui: chatOf(call).ui }),
  update_session_ui: (call) => {
    const session = chatOf(call)
    session.ui = call.body.ui
    return ok({ ui: session.ui })
  },
  // Colours that suited the old wallpaper may be unreadable on the new one, so they are reset.
  update_wallpaper: (call) => {
    const session = chatOf(call)
    session.wallpaper_url = required(call.body.wallpaper_url, '请选择壁纸')
    session.ui = settingsForNewWallpaper(session.ui)
    return ok({ session })
  },

  export_chat: (call) => {
    const { body, store } = call
    const { id, character_id } = chatOf(call)
    const messages: ChatMessageRow[] = (body.message_ids ?? [])
      .map((wanted: number) => store.chatMessages[wanted])
      .filter((message?: ChatMessageRow) => message?.chat_id === id)
    if (!messages.length) throw new Refusal('没有可导出的消息')
    if (body.export_type === 'image') return ok({ image_base64: paintTranscript(messages) })
    return ok({ content: writeTranscript(messages, store.ocCharacters[character_id].name) })
  },

  toggle_deduct_tip: (call) => {
    chatOf(call).no_deduct_tip = Number(call.body.value) === 1 ? 1 : 0
    return ok()
  },

  upload_image: async ({ store, body }) => {
    const { type, bytes } = await pictureIn(body.image)
    const url = keepPicture(store, type, bytes)
    return ok({ url, thumb_url: url })
  },
}
