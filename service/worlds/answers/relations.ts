import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import type { WorldStoryRow } from '../rows.ts'
import { worldOf } from './page.ts'

/** A world has relations, and each of its stories has its own. */
function placeOf(call: Call, { worldview_id, story_id }: Record<string, unknown>) {
  const world = worldOf(call, worldview_id)
  const story = call.store.worldStories[Number(story_id)] as WorldStoryRow | undefined
  const relations = rowsOf(call.store.worldRelations).filter(
    (row) => row.worldview_id === world.id && row.story_id === (story?.id ?? 0),
  )
  return { world, story, relations }
}

const heroes = 2

/** Who is there, and as what; whoever comes first stands in the middle. */
function charactersOf({ store }: Call, worldId: number, story?: WorldStoryRow) {
  const residents = rowsOf(store.residents).filter(({ worldview_id }) => worldview_id === worldId)
  if (!story) return residents
  return [...story.main_character_ids, ...story.supporting_character_ids].map((character_id) => ({
    character_id,
    role_title: residents.find((row) => row.character_id === character_id)?.role_title,
  }))
}

export const worldRelations: Endpoint = {
  get_world_relationships: (call) => {
    const { store } = call
    const { world, story, relations } = placeOf(call, call.query)
    const characters = charactersOf(call, world.id, story).map(({ character_id, role_title }, place) => {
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
    if ((story ?? world).user_id !== user.id) throw new Refusal('只有创作者可以编辑角色关系', 403)
    if (Number(body.clear_all)) for (const { id } of relations) delete store.worldRelations[id]
    for (const { from_id, to_id, relation, description, directional } of JSON.parse(body.relationships))
      addRow(store.worldRelations, {
        worldview_id: world.id,
        story_id: story?.id ?? 0,
        from: Number(from_id),
        to: Number(to_id),
        relationship: String(relation),
        description: String(description),
        directional: Boolean(directional),
      })
    return ok(undefined, '保存成功')
  },
}
