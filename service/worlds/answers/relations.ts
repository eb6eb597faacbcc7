import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { worldOf } from './page.ts'

/** A world has relations, and each of its stories has its own. */
function placeOf(call: Call, { worldview_id, story_id }: Record<string, unknown>) {
  const world = worldOf(call, worldview_id)
  const story = Number(story_id) || 0
  const relations = rowsOf(call.store.worldRelations).filter(
    (row) => row.worldview_id === world.id && row.story_id === story,
  )
  return { world, story, relations }
}

const heroes = 2

export const worldRelations: Endpoint = {
  get_world_relationships: (call) => {
    const { store } = call
    const { world, relations } = placeOf(call, call.query)
    const characters = rowsOf(store.residents)
      .filter(({ worldview_id }) => worldview_id === world.id)
      .map(({ character_id, role_title }, place) => {
        const { id, name, portrait_thumb_url, portrait_url } = store.ocCharacters[character_id]
        const type = place < heroes ? 'protagonist' : 'supporting'
        return { id, name, type, identity: role_title, portrait_thumb_url, portrait_url }
      })
    return ok({ characters, relationships: relations })
  },

  /** The list takes the place of the stored one. */
  save_world_relationships: (call) => {
    const { store, user, body } = call
    const { world, story, relations } = placeOf(call, body)
    if (world.user_id !== user.id) throw new Refusal('只有创作者可以编辑角色关系', 403)
    if (Number(body.clear_all)) for (const { id } of relations) delete store.worldRelations[id]
    for (const { from_id, to_id, relation, description, directional } of JSON.parse(body.relationships))
      addRow(store.worldRelations, {
        worldview_id: world.id,
        story_id: story,
        from: Number(from_id),
        to: Number(to_id),
        relationship: String(relation),
        description: String(description),
        directional: Boolean(directional),
      })
    return ok(undefined, '保存成功')
  },
}
