import { ok, Refusal, type Endpoint } from '../../core/call.ts'
import { splitAtSpaces, pick } from '../../core/seeding.ts'
import { placeFirst } from '../../hub/item-order.ts'
import { ownCharacter } from '../portraits.ts'
import type { OcCharacterRow } from '../rows.ts'

const traits = splitAtSpaces(`
  race_code gender era age occupation family_bg wealth alignment social intellect motivation belief childhood
  relationship`)
const textFields = ['name', 'personality', 'mental_state', 'biography']
const pickFields = (body: Record<string, unknown>, fields: string[]) =>
  Object.fromEntries(fields.filter((field) => field in body).map((field) => [field, body[field]]))

const names = splitAtSpaces('闻人渡 陆听澜 许星回 沈未眠 江雪辞')
const sampleTexts = {
  personality: [
    '外表温和，骨子里倔。答应过的事再难也会做完，不想答应的事谁也劝不动。',
    '话少，爱用玩笑把人挡在门外。熟了以后才会发现，他记得你说过的每一句话。',
  ],
  mental: [
    '总觉得自己欠着谁一句道歉，却想不起那个人的样子。夜里常醒，醒了就去看看灯还亮不亮。',
    '对安稳的日子有些不安，好像它随时会被收回去。越是高兴，越不敢说出口。',
  ],
  biography: [
    '出生在一条没有名字的河边，十二岁那年跟着最后一班渡船离开。此后换过七种营生，只有一盏旧灯一直带在身边。有人问起来处，只说那里的雾很好看。',
    '少年时替人抄信，抄了三年，学会了所有人的口吻，唯独没有给自己写过一封。如今终于决定回去，把当年没有寄出的那封信送到。',
  ],
}

export const creationActions: Endpoint = {
  get_races: () =>
    ok([
      { code: 'human', name: '人类', min_age: 18, gender_options: 'male, female, unknown' },
      { code: 'elf', name: '精灵', min_age: 100, gender_options: 'male, female' },
    ]),

  create_character: ({ store, user, body }) => {
    if (traits.some((trait) => !body[trait])) throw new Refusal('请先完成角色画像')
    const id = store.nextCharacterId++
    store.characterDrafts[id] = {
      ...(pickFields(body, traits) as unknown as OcCharacterRow),
      id,
      user_id: user.id,
      name: '',
      personality: '',
      mental_state: '',
      biography: '',
      portrait_url: '',
      portrait_thumb_url: '',
      publish_type: 'private',
      like_count: 0,
      heat_score: 0,
      is_favorite: 0,
    }
    return ok({ character_id: id })
  },

  save_base_setting: (call) => {
    Object.assign(
      ownCharacter(call, call.body.character_id),
      pickFields(call.body, [...traits, ...textFields]),
    )
    return ok()
  },

  ai_generate_name: ({ store }) => ok({ names: [pick(names, store.profileTurn++)] }),

  ai_generate_profile: ({ store, body }) => {
    const kind = body.generate_type as keyof typeof sampleTexts
    if (!sampleTexts[kind]) throw new Refusal('不支持的生成类型')
    return ok({ content: pick(sampleTexts[kind], store.profileTurn++) })
  },

  publish_character: (call) => {
    const { store, body } = call
    const character = ownCharacter(call, body.character_id)
    if (!character.portrait_url) throw new Refusal('请先确认角色立绘')
    character.publish_type = body.publish_type
    if (!store.ocCharacters[character.id]) placeFirst(call, 'character', character.id)
    store.ocCharacters[character.id] = character
    delete store.characterDrafts[character.id]
    return ok()
  },
}
