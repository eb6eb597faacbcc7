import type { LibraryKind } from '../../../src/api/records/library.ts'
import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf, type Table } from '../../core/rows.ts'

const kinds: Record<string, LibraryKind> = {
  scenario: 'scenarios',
  style: 'styles',
  vocab: 'vocabs',
  meme: 'memes',
}

export const privateLibrary: Endpoint = {
  list: ({ store, user }) => {
    const own = rowsOf(store.libraryItems).filter((item) => item.user_id === user.id)
    return ok(
      Object.fromEntries(
        Object.values(kinds).map((kind) => [kind, own.filter((item) => item.kind === kind)]),
      ),
    )
  },

  ...Object.fromEntries(
    Object.entries(kinds).flatMap(([type, kind]) => Object.entries(itemCalls(type, kind))),
  ),

  presets: ({ store, user }) =>
    ok({ list: rowsOf(store.presets).filter((preset) => preset.user_id === user.id) }),

  create_preset: (call) => {
    const { id } = addRow(call.store.presets, { user_id: call.user.id, ...typedPreset(call) })
    return ok({ id }, '创建成功')
  },

  update_preset: (call) => {
    Object.assign(ownRow(call, call.store.presets), typedPreset(call))
    return ok(undefined, '更新成功')
  },

  delete_preset: (call) => remove(call, call.store.presets),
}

function itemCalls(type: string, kind: LibraryKind): Endpoint {
  return {
    [`add_${type}`]: (call) => {
      const { id } = addRow(call.store.libraryItems, { user_id: call.user.id, kind, ...typedItem(call) })
      return ok({ id }, '添加成功')
    },
    [`update_${type}`]: (call) => {
      Object.assign(ownRow(call, call.store.libraryItems), typedItem(call))
      return ok(undefined, '修改成功')
    },
    [`delete_${type}`]: (call) => remove(call, call.store.libraryItems),
  }
}

function ownRow<Row extends { id: number; user_id: number }>({ body, user }: Call, table: Table<Row>) {
  const row = table[body.id]
  if (row?.user_id !== user.id) throw new Refusal('内容不存在', 404)
  return row
}

function remove<Row extends { id: number; user_id: number }>(call: Call, table: Table<Row>) {
  delete table[ownRow(call, table).id]
  return ok(undefined, '删除成功')
}

const typedItem = ({ body }: Call) => ({
  name: required(body.name, '请输入名称'),
  content: body.content ?? '',
})

const typedPreset = ({ body }: Call) => ({
  name: required(body.name, '请输入预设名称'),
  description: String(body.description ?? ''),
  config: body.config,
})
