import type { OcCharacterRow } from '../../characters/rows.ts'
import { ok, pageOf, type Call, type Endpoint } from '../../core/call.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'
import { worldOf } from './page.ts'

const characterFields = ({ id, name, portrait_url, portrait_thumb_url }: OcCharacterRow) => ({
  id,
  name,
  portrait_url,
  portrait_thumb_url,
})

/**
 * Returns the characters from one source: the residents of the world (`world_main`), the user's own characters
 * (`user`), or those that are published for co-creation. Residents are described by their role in the world, others
 * by their occupation.
 */
function charactersFrom({ store, user }: Call, source: string, worldId: number) {
  if (source === 'world_main')
    return rowsOf(store.residents)
      .filter(({ worldview_id }) => worldview_id === worldId)
      .map(({ character_id, role_title }) => ({
        ...characterFields(store.ocCharacters[character_id]),
        source,
        identity: role_title,
      }))
  return rowsOf(store.ocCharacters)
    .filter((row) => (source === 'user' ? row.user_id === user.id : row.publish_type === 'co_create'))
    .map((row) => ({ ...characterFields(row), source, identity: row.occupation }))
}

type Character = ReturnType<typeof charactersFrom>[number]
const byName = (one: Character, other: Character) => one.name.localeCompare(other.name, 'zh-CN')
const sortOrders: Record<string, (one: Character, other: Character) => number> = {
  default: () => 0,
  name_asc: byName,
  name_desc: (one, other) => byName(other, one),
  newest: (one, other) => other.id - one.id,
  oldest: (one, other) => one.id - other.id,
}

/** The actions of the first step of a new story, in which the user chooses its characters. */
export const storyCast: Endpoint = {
  prepare_story_creation: (call) => {
    const { user, query } = call
    const { id, name } = worldOf(call, query.worldview_id)
    return ok({ word_count: user.word_count, worldview: { id, name }, user: { avatar: user.avatar } })
  },

  get_story_characters: (call) => {
    const { query } = call
    const characters = charactersFrom(call, query.source, worldOf(call, query.worldview_id).id)
    const { list, has_more } = pageOf(
      searchRows(characters, query.keyword, ({ name }) => [name]).sort(
        sortOrders[query.sort] ?? sortOrders.default,
      ),
      query,
      Number(query.per_page),
    )
    return ok({ list, has_more, page: Number(query.page) })
  },
}
