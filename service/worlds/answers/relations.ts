import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import type { WorldStoryRow } from '../rows.ts'
import { worldOf } from './page.ts'

/** Returns the relations between the characters of a world or, if the request names a story, those in that story. */
function findRelations(call: Call, { worldview_id, story_id }: Record<string, unknown>) {
  const world = worldOf(call, worldview_id)
  const story = call.store.worldStories[Number(story_id)] as WorldStoryRow | undefined
  const relations = rowsOf(call.store.worldRelations).filter(
    (row) => row.worldview_id === world.id && row.story_id === (story?.id ?? 0),
  )
  return { world, story, relations }
}

const protagonistCount = 2

/** Returns the characters with their roles. The order matters: the first two are shown as protagonists. */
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
    const { world, story, relations } = findRelations(call, call.query)
    const characters = charactersOf(call, world.id, story).map(({ character_id, role_title }, index) => {
      const { id, name, portrait_thumb_url, portrait_url } = store.ocCharacters[character_id]
      const type = index < protagonistCount ? 'protagonist' : 'supporting'
      return { id, name, type, identity: role_title, portrait_thumb_url, portrait_url }
    })
    return ok({ characters, relationships: relations })
  },

  /** If `clear_all` is set, the new relations replace the stored ones. Otherwise they are added to them. */
  save_world_relationships: (call) => {
    const { store, user, body } = call
    const { world, story, relations } = findRelations(call, body)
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
