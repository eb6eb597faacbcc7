import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { novelOf } from '../owned.ts'
import type { CharacterRow } from '../rows.ts'

function characterOf(call: Call, id: unknown) {
  const character = call.store.characters[String(id)]
  if (!character) throw new Refusal('角色不存在或已被删除', 404)
  novelOf(call, character.novel_id)
  return character
}

const factsIn = (body: Record<string, any>) => ({
  name: required(body.name, '请输入角色名称'),
  gender: String(body.gender ?? ''),
  age: String(body.age ?? ''),
  identity: String(body.identity ?? ''),
  personality: String(body.personality ?? ''),
  biography: String(body.biography ?? ''),
  exit_chapter: Number(body.exit_chapter) || null,
})

export const character: Endpoint = {
  create: (call) => {
    const { store, body } = call
    const novel_id = novelOf(call, body.novel_id).id
    const type: CharacterRow['type'] = body.type === 'protagonist' ? 'protagonist' : 'supporting'
    return ok(addRow(store.characters, { ...factsIn(body), novel_id, type }), '创建成功')
  },

  update_character: (call) => {
    Object.assign(characterOf(call, call.body.character_id), factsIn(call.body))
    return ok(undefined, '更新成功')
  },

  delete_character: (call) => {
    const { store } = call
    const { id } = characterOf(call, call.body.character_id)
    for (const relation of rowsOf(store.relations))
      if (relation.from === id || relation.to === id) delete store.relations[relation.id]
    delete store.characters[id]
    return ok(undefined, '删除成功')
  },

  delete_latest_memory: (call) => {
    characterOf(call, call.body.character_id)
    return ok(undefined, '删除成功')
  },

  get_relationship_network: (call) => {
    const { id } = novelOf(call, call.query.novel_id)
    const isInNovel = ({ novel_id }: { novel_id: number }) => novel_id === id
    return ok({
      characters: rowsOf(call.store.characters).filter(isInNovel),
      relationships: rowsOf(call.store.relations).filter(isInNovel),
    })
  },

  /** If `clear_all` is set, the new relationships replace the stored ones. Otherwise they are added to them. */
  save_relationships: (call) => {
    const { store, body } = call
    const { id } = novelOf(call, body.novel_id)
    if (body.clear_all)
      for (const relation of rowsOf(store.relations))
        if (relation.novel_id === id) delete store.relations[relation.id]
    for (const { from_id, to_id, relation, description, directional } of body.relationships ?? [])
      addRow(store.relations, {
        novel_id: id,
        from: Number(from_id),
        to: Number(to_id),
        relationship: String(relation ?? ''),
        description: String(description ?? ''),
        directional: Boolean(directional),
      })
    return ok(undefined, '保存成功')
  },
}
