import { ok, withoutLogin, Refusal, required, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { mapPrice } from '../../core/prices.ts'
import { pick } from '../../core/seeding.ts'
import type { ImageTaskRow } from '../../core/tables.ts'
import { continentTemplates, eraDimensions, mapElements, worldOptions } from '../seed/catalogues.ts'

/**
 * The id of the first draft. It is far above the ids of the existing worlds, since a draft keeps its id when it is
 * published.
 */
const firstDraft = 1001
const firstContinent = 501

export function draftOf({ store, user }: Call, id: unknown) {
  const draft = store.worldDrafts[String(id)]
  if (draft?.user_id !== user.id) throw new Refusal('世界草稿不存在或已被删除', 404)
  return draft
}

export function drawDraftMap(call: Call, task: ImageTaskRow) {
  const draft = draftOf(call, task.subject_id)
  draft.map_image_original = picture(1365, 1024, `${draft.id}·${task.id}`, 'map')
  return draft.map_image_original
}

export const findWord = (text: string, words: string[]) => words.find((word) => text.includes(word))

/**
 * Refuses a text with forbidden words. Called when a world is published, even if an earlier check of the text has
 * found nothing.
 */
export function checkForbiddenWords(store: Store, text: string) {
  const refused = findWord(text, [...Object.keys(store.refusedWords), ...store.riskyWords])
  if (refused) throw new Refusal('世界观文案未通过审核，请修改后再发布')
}

const names = ['云梦', '沧溟', '赤霄', '长庚', '归墟', '白水']
const sights = [
  '雾气终年不散，渡口的灯彻夜亮着',
  '风从雪山吹来，麦子只在夜里生长',
  '旧王的钟楼还在报时，却没有人住在那里',
]

export const worldDrafts: Endpoint = {
  get_options: withoutLogin(() => ok(worldOptions)),
  get_era_dimensions: withoutLogin(() => ok({ dimensions: eraDimensions })),
  get_map_elements: withoutLogin(() => ok({ elements: mapElements })),
  get_continent_templates: withoutLogin(() => ok({ templates: continentTemplates })),

  content_moderation: ({ store, body }) => {
    const texts = (body.texts ?? []) as (string | { text: string; label: string })[]
    const results = texts.map((entry) => {
      const { text, label } = typeof entry === 'string' ? { text: entry, label: undefined } : entry
      const refused = findWord(text, Object.keys(store.refusedWords))
      if (findWord(text, store.riskyWords)) return { label, is_compliant: false, rejected: true }
      return refused
        ? { label, is_compliant: false, reason: store.refusedWords[refused] }
        : { label, is_compliant: true }
    })
    return ok({ results })
  },

  create_draft: ({ store, user, body }) => {
    const id = firstDraft + Object.keys(store.worldDrafts).length
    store.worldDrafts[id] = {
      id,
      user_id: user.id,
      fields: body,
      bg_type: 'ocean',
      continents: [],
      rules: [],
      level_system: null,
      map_image_original: '',
    }
    return ok({ worldview_id: id })
  },

  /**
   * Replaces the stored list of continents, but keeps the `grid` (the map cells) of each continent. The app saves the
   * `grid` separately, with `save_continent_grid`.
   */
  save_world_layout: (call) => {
    const { body, store } = call
    const draft = draftOf(call, body.worldview_id)
    const id_mapping: Record<string, number> = {}
    draft.continents = (body.continents as Record<string, any>[]).map(({ client_id, ...continent }) => {
      const stored = draft.continents.find(({ id }) => id === Number(continent.id))
      if (continent.id && !stored) throw new Refusal('大陆不存在或已被删除', 404)
      const id = stored?.id ?? firstContinent + store.continentCount++
      id_mapping[client_id] = id
      return { ...stored, ...continent, id }
    })
    draft.bg_type = body.bg_type ?? draft.bg_type
    return ok({ id_mapping })
  },

  save_continent_grid: (call) => {
    const { body } = call
    const draft = draftOf(call, body.worldview_id)
    const continent = draft.continents.find(({ id }) => id === Number(body.continent_id))
    if (!continent) throw new Refusal('大陆不存在或已被删除', 404)
    continent.grid = body.grid
    return ok()
  },

  save_rule_instances: (call) => {
    draftOf(call, call.body.worldview_id).rules = call.body.instances
    return ok()
  },

  save_level_system: (call) => {
    draftOf(call, call.body.worldview_id).level_system = call.body.data
    return ok()
  },

  check_map_cost: (call) => {
    draftOf(call, call.query.worldview_id)
    return ok({ is_free: false, cost: mapPrice })
  },

  validate_region_name: ({ store, body }) => {
    const name = required(body.name, '请输入名称')
    const refused = findWord(name, Object.keys(store.refusedWords))
    return ok(refused ? { valid: false, reason: store.refusedWords[refused] } : { valid: true })
  },

  generate_continent_name: ({ body, store }) => {
    const place = String(body.element_type || body.continent_template_name || '大陆')
    const turn = store.placeTurn++
    return ok(
      body.generate_type === 'desc'
        ? { desc: `${pick(sights, turn)}。这里的${place}，老人们从不在天黑以后说起。` }
        : { name: pick(names, turn) + place.slice(0, 4) },
    )
  },
}
