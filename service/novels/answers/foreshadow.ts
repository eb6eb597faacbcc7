import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { novelOf } from '../owned.ts'
import type { ForeshadowRow } from '../rows.ts'

export const foreshadow: Endpoint = {
  list: (call) => {
    const novel = novelOf(call, call.query.novel_id)
    return ok({ list: rowsOf(call.store.foreshadows).filter((row) => row.novel_id === novel.id) })
  },

  create: (call) => {
    const { id } = addRow(call.store.foreshadows, {
      novel_id: novelOf(call, call.body.novel_id).id,
      ...fieldsIn(call),
      appeared_chapter: 0,
      latest_progress_chapter: 0,
      chapter_ids: [],
    })
    return ok({ id }, '保存成功')
  },

  update: (call) => {
    Object.assign(ownForeshadow(call), fieldsIn(call))
    return ok(undefined, '保存成功')
  },

  delete: (call) => {
    delete call.store.foreshadows[ownForeshadow(call).id]
    return ok(undefined, '删除成功')
  },
}

function ownForeshadow(call: Call) {
  const row = call.store.foreshadows[call.body.id]
  if (!row) throw new Refusal('伏笔不存在', 404)
  novelOf(call, row.novel_id)
  return row
}

const fieldsIn = ({ body }: Call): Pick<ForeshadowRow, 'name' | 'content' | 'progress' | 'status'> => ({
  name: required(body.name, '请填写伏笔名称和内容'),
  content: required(body.content, '请填写伏笔名称和内容'),
  progress: String(body.progress ?? ''),
  status: body.status ?? 'ongoing',
})
