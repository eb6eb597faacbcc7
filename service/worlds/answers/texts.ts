import { ok, required, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { pick } from '../../core/seeding.ts'
import { placeFirst } from '../../hub/item-order.ts'
import type { WorldDraftRow } from '../rows.ts'
import { eraDimensions, worldOptions } from '../seed/catalogues.ts'
import { draftOf, checkForbiddenWords } from './drafts.ts'

type Named = { id: number | string; name: string }[]
const nameOf = (options: Named, id: unknown) => options.find((option) => option.id === Number(id))?.name

const names = ['听潮洲', '雾渡九州', '长夜灯火录', '归墟之北', '第七个黄昏', '云上旧都']
const openings = [
  '潮水每隔七年退去一次，露出一条通往旧都的石阶。走下去的人很多，回来的人都不肯说看见了什么。',
  '人们相信天上的星是渡口的灯。每灭一盏，就有一座城忘记自己的名字。',
  '最后一位守钟人已经三百岁了。他说钟声停下的那天，海会开口说话。',
]
const customs = [
  '力量从不白给。借走一分，就要留下一段记忆作押；记忆还清的人，才能谈境界。',
  '每一种力量都有一笔账，账本由各城的书院保管，三年一对，分毫不差。',
  '凡人也能点灯，只是灯油要自己去换。换来的光照得见路，照不见换灯的人。',
]
const coasts = [
  '潮线以内是良田与渡口，潮线以外归于雾。',
  '河流都往高处走，最后汇进一座没有底的湖。',
  '山脉像一道合不上的门，风从门缝里吹了一千年。',
]

function composeDescription(
  { continents }: WorldDraftRow,
  name: string,
  config: Record<string, any>,
  turn: number,
) {
  const era = eraDimensions.flatMap(({ dim_key, dim_name, options }) => {
    const chosen = options.find(({ option_key }) => option_key === config.era?.[dim_key])
    return chosen ? `${dim_name}：${chosen.option_name}` : []
  })
  const powers = (config.power_sources ?? []).map((id: unknown) => nameOf(worldOptions.power_sources, id))
  const lands = continents.map((land) => land.custom_name || '无名之地').join('、')
  const parts = {
    世界名称: name,
    世界概览: `${pick(openings, turn)}\n\n后来的史书把这片土地叫作「${name}」。`,
    规则体系: `${powers.join('、')}。${pick(customs, turn)}`,
    地理状态: `${lands}。${pick(coasts, turn)}`,
    时代背景设定: `${era.join('；')}。`,
  }
  return Object.entries(parts)
    .map(([label, text]) => `【${label}】\n${text}`)
    .join('\n\n')
}

const nextTurn = ({ store }: Call) => store.placeTurn++

/** The actions that complete a new world: AI writes its name and description, and then the world is published. */
export const worldTexts: Endpoint = {
  check_text_cost: () => ok({ is_free: false, cost: 2000 }),

  generate_text: (call) => {
    const { body } = call
    const draft = draftOf(call, body.worldview_id)
    const name = required(body.worldview_name, '请为你的世界起一个名字').trim()
    const description = composeDescription(draft, name, JSON.parse(body.config ?? '{}'), nextTurn(call))
    Object.assign(draft.fields, { name, description })
    return ok({ worldview_id: draft.id, description })
  },

  generate_world_name: (call) => ok({ name: pick(names, nextTurn(call)), word_cost: 20 }),

  /** Publishes the draft. If it was published before, the existing world is changed. */
  finalize_worldview: (call) => {
    const { store, user, body } = call
    const draft = draftOf(call, body.worldview_id)
    const { id, fields, map_image_original: map } = draft
    const name = required(body.name, '请为你的世界起一个名字').trim()
    const description = required(body.description, '世界观文案不能为空')
    checkForbiddenWords(store, name + description)
    const published = store.worlds[id] ?? {
      id,
      user_id: user.id,
      like_count: 0,
      heat_score: 0,
      is_favorite: 0,
      map_image_cover: map || picture(480, 560, name, 'landscape'),
      map_image_original: map,
      type_name: nameOf(worldOptions.map_styles, fields.map_style_id)?.split(' ')[0] ?? '',
    }
    const visibility = body.visibility === 'public' ? 'public' : 'private'
    if (!store.worlds[id]) placeFirst(call, 'world', id)
    store.worlds[id] = { ...published, name, description, visibility }
    draft.isPublished = true
    return ok({ worldview_id: id }, '世界创造完成')
  },
}
