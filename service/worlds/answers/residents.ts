import type { OcCharacterRow } from '../../characters/rows.ts'
import { ok, pageOf, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, searchRows, rowsOf } from '../../core/rows.ts'
import { eraOf } from '../eras.ts'
import type { ResidentRow, WorldRow } from '../rows.ts'
import { worldOf } from './page.ts'

/** Some races have another code in worlds than in the character editor. */
const raceCodes: Record<string, string> = { spirit_beast: 'beast' }

function shownResident({ store }: Call, resident: ResidentRow) {
  const { id, ...character } = store.ocCharacters[resident.character_id]
  return {
    ...character,
    ...resident,
    character_name: character.name,
    race_code: raceCodes[character.race_code] ?? character.race_code,
    character_id: id,
  }
}

const unfinishedNames = ['顾南风', '黑猫', '阮梨', '青禾']
/**
 * Characters that were created long ago have no `status`. To simulate such a character, replies leave out the status
 * of the character with this name.
 */
const nameWithoutStatus = '阿满'

const statusOf = ({ name }: OcCharacterRow) => (unfinishedNames.includes(name) ? 'generating' : 'completed')

const candidate = (character: OcCharacterRow) => ({
  ...character,
  gender: character.gender === 'unknown' ? '' : character.gender,
  status: character.name === nameWithoutStatus ? undefined : statusOf(character),
})
type Candidate = ReturnType<typeof candidate>

const sortOrders: Record<string, (one: Candidate, other: Candidate) => number> = {
  created_at: (one, other) => one.id - other.id,
  name: (one, other) => one.name.localeCompare(other.name, 'zh-CN'),
}

function ownWorldOf(call: Call, id: unknown): WorldRow {
  const world = worldOf(call, id)
  if (world.user_id !== call.user.id) throw new Refusal('只有世界的创建者可以这样做', 403)
  return world
}

function ownResidentOf(call: Call, id: unknown): ResidentRow {
  const resident = call.store.residents[String(id)]
  if (!resident) throw new Refusal('主角色不存在或已被移除', 404)
  ownWorldOf(call, resident.worldview_id)
  return resident
}

/**
 * The characters who live in a world. The world's creator can add, change and remove them, and publish or delete the
 * world.
 */
export const worldResidents: Endpoint = {
  get_main_characters: (call) => {
    const { store, query } = call
    const world = worldOf(call, query.worldview_id)
    const residents = rowsOf(store.residents)
      .filter(({ worldview_id }) => worldview_id === world.id)
      .map((row) => shownResident(call, row))
      .filter(({ gender }) => !query.gender || gender === query.gender)
    const { list, ...page } = pageOf(
      searchRows(residents, query.keyword, (row) => [row.name, row.role_title, row.biography]),
      query,
    )
    return ok({ characters: list, ...page })
  },

  list_available_main_characters: (call) => {
    const { store, user, query } = call
    const world = ownWorldOf(call, query.worldview_id)
    const isResident = ({ id }: Candidate) =>
      rowsOf(store.residents).some((row) => row.worldview_id === world.id && row.character_id === id)
    const order = sortOrders[query.sort_field] ?? sortOrders.created_at
    const characters = searchRows(rowsOf(store.ocCharacters), query.keyword, ({ name }) => [name])
      .filter((row) =>
        query.source === 'co_create' ? row.publish_type === 'co_create' : row.user_id === user.id,
      )
      .map(candidate)
      .filter(({ gender }) => !query.filter_gender || gender === query.filter_gender)
      .filter(({ occupation }) => !query.filter_occupation || occupation === query.filter_occupation)
      .sort((one, other) => order(one, other) * (query.sort_order === 'asc' ? 1 : -1))
    return ok({
      ...pageOf(
        characters.filter((row) => !isResident(row)),
        query,
      ),
      already_main: characters.filter(isResident),
    })
  },

  add_main_character: (call) => {
    const { store, body } = call
    const world = ownWorldOf(call, body.worldview_id)
    const role_title = required(body.role_title, '请输入角色身份')
    const character = store.ocCharacters[String(body.character_id)]
    if (!character) throw new Refusal('角色不存在或已被删除', 404)
    const { status = 'completed', era } = candidate(character)
    if (status !== 'completed') throw new Refusal('该角色资料尚未完善')
    if (![era, undefined].includes(eraOf(world).era_type)) throw new Refusal('该角色不符合当前世界时代')
    if (
      rowsOf(store.residents).some(
        (row) => row.worldview_id === world.id && row.character_id === character.id,
      )
    )
      throw new Refusal('该角色已是主角色')
    const { id } = addRow<ResidentRow>(store.residents, {
      worldview_id: world.id,
      character_id: character.id,
      role_title,
      intro: body.intro,
      faction: '',
      personality: '',
      motivation: '',
    })
    return ok({ id }, '添加成功')
  },

  update_main_character: (call) => {
    const { id, role_title, intro } = call.body
    const resident = ownResidentOf(call, id)
    Object.assign(resident, { role_title: required(role_title, '请输入角色身份'), intro })
    return ok()
  },

  remove_main_character: (call) => {
    const { id } = ownResidentOf(call, call.body.id)
    delete call.store.residents[id]
    return ok(undefined, '已移除该主角色')
  },

  switch_world_visibility: (call) => {
    ownWorldOf(call, call.body.world_id).visibility = call.body.visibility === 'public' ? 'public' : 'private'
    return ok(undefined, '已转为共创发布')
  },

  delete_world: (call) => {
    const { id } = ownWorldOf(call, call.body.world_id)
    delete call.store.worlds[id]
    return ok(undefined, '删除成功')
  },
}
