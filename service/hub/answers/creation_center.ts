import { ok, pageOf, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf, type Table } from '../../core/rows.ts'
import { deleteMessages } from '../../characters/messages.ts'
import { timeText } from '../../core/times.ts'
import { orderKey, sortByUserOrder } from '../item-order.ts'
import type { VisitRow } from '../rows.ts'

const ownRows = <Row extends { user_id: number }>({ user }: Call, table: Table<Row>) =>
  rowsOf(table).filter((row) => row.user_id === user.id)

function chatOf(call: Call) {
  const chat = call.store.chats[call.body.session_id]
  if (chat?.user_id !== call.user.id) throw new Refusal('会话不存在', 404)
  return chat
}

/** Returns a visited page as the history shows it, or undefined if the character, world or story no longer exists. */
function visitEntry({ store }: Call, { id, target_type, target_id }: VisitRow) {
  const entry = { id, target_type, target_id }
  const shared = (isShared: boolean) => (isShared ? '共创' : '私密')
  if (target_type === 'character') {
    const found = store.ocCharacters[target_id]
    const tag = shared(found?.publish_type === 'co_create')
    return found && { ...entry, title: found.name, cover: found.portrait_thumb_url, tag, type_label: '角色' }
  }
  if (target_type === 'world') {
    const found = store.worlds[target_id]
    const tag = shared(found?.visibility === 'public')
    return found && { ...entry, title: found.name, cover: found.map_image_cover, tag, type_label: '世界' }
  }
  const found = store.worldStories[target_id]
  return found && { ...entry, title: found.title, cover: found.cover_image, tag: '', type_label: '故事' }
}

export const creationCenter: Endpoint = {
  get_tabs: ({ store, user }) => ok({ tabs: store.creationTabs[user.id] ?? [] }),
  save_tabs: ({ store, user, body }) => {
    store.creationTabs[user.id] = Array.isArray(body.tabs) ? body.tabs : []
    return ok(undefined, '保存成功')
  },

  get_item_order: (call) => ok(call.store.itemOrders[orderKey(call, call.query.item_type)] ?? {}),
  save_item_order: (call) => {
    const orders: { item_id: number; sort_order: number }[] = call.body.orders ?? []
    call.store.itemOrders[orderKey(call, call.body.item_type)] = Object.fromEntries(
      orders.map(({ item_id, sort_order }) => [item_id, sort_order]),
    )
    return ok(undefined, '保存成功')
  },

  get_creation_characters: (call) =>
    ok(pageOf(sortByUserOrder(call, 'character', ownRows(call, call.store.ocCharacters)), call.query)),
  get_creation_worlds: (call) =>
    ok(pageOf(sortByUserOrder(call, 'world', ownRows(call, call.store.worlds)), call.query)),
  get_creation_stories: (call) =>
    ok(pageOf(sortByUserOrder(call, 'story', ownRows(call, call.store.worldStories)), call.query)),

  get_history: (call) => {
    const visits = ownRows(call, call.store.visits).sort((one, other) =>
      other.visited_at.localeCompare(one.visited_at),
    )
    return ok(
      pageOf(
        visits.flatMap((visit) => visitEntry(call, visit) ?? []),
        call.query,
      ),
    )
  },

  record_history: (call) => {
    const { store, user, body } = call
    const target = { target_type: body.target_type, target_id: Number(body.target_id) }
    const isSame = (row: VisitRow) =>
      row.target_type === target.target_type && row.target_id === target.target_id
    const existingVisit = ownRows(call, store.visits).find(isSame)
    if (existingVisit) existingVisit.visited_at = timeText()
    else addRow(store.visits, { user_id: user.id, ...target, visited_at: timeText() })
    return ok()
  },

  get_chats: (call) => {
    const chats = ownRows(call, call.store.chats).sort(
      (one, other) =>
        other.is_pinned - one.is_pinned || other.last_message_at.localeCompare(one.last_message_at),
    )
    const listed = chats.flatMap(({ id, ...chat }) => {
      const character = call.store.ocCharacters[chat.character_id]
      if (!character) return []
      const { name, portrait_url, portrait_thumb_url } = character
      return { ...chat, session_id: id, character_name: name, portrait_url, portrait_thumb_url }
    })
    return ok(pageOf(listed, call.query))
  },
  pin_chat: (call) => {
    chatOf(call).is_pinned = Number(call.body.is_pinned) === 1 ? 1 : 0
    return ok()
  },
  delete_chat: (call) => {
    const chat = chatOf(call)
    deleteMessages(call.store, chat)
    delete call.store.chats[chat.id]
    return ok(undefined, '删除成功')
  },
}
