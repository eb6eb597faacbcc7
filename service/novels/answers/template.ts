import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'

export const template: Endpoint = {
  list: ({ store, user }) =>
    ok(rowsOf(store.templates).filter((row) => row.is_system || row.user_id === user.id)),

  detail: ({ store, user, query }) => {
    const row = store.templates[query.id]
    if (!row || (!row.is_system && row.user_id !== user.id)) throw new Refusal('模板不存在', 404)
    return ok(row)
  },

  create: (call) => {
    const made = { user_id: call.user.id, is_system: 0 as const, create_time: timeText() }
    const row = addRow(call.store.templates, { ...made, ...fieldsIn(call) })
    return ok({ id: row.id }, '创建成功')
  },

  update: (call) => {
    const row = ownTemplate(call, call.body.id)
    Object.assign(row, fieldsIn({ ...call, body: { ...row, ...call.body } }))
    return ok(undefined, '保存成功')
  },

  delete: (call) => {
    delete call.store.templates[ownTemplate(call, call.query.id).id]
    return ok(undefined, '删除成功')
  },
}

function ownTemplate({ store, user }: Call, id: unknown) {
  const row = store.templates[String(id)]
  if (row?.user_id !== user.id) throw new Refusal('模板不存在', 404)
  return row
}

const fieldsIn = ({ body }: Call) => ({
  name: required(body.name, '请输入模板名称'),
  category: String(body.category ?? ''),
  sub_category: String(body.sub_category ?? ''),
  description: String(body.description ?? ''),
  gender: String(body.gender ?? ''),
  fields: typeof body.fields === 'string' ? body.fields : JSON.stringify(body.fields ?? []),
})
