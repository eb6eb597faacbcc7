import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { heatOf, splitAtSpaces, isFavorite, isShared, likesOf, owner, pick } from '../../core/seeding.ts'
import type { OcCharacterRow, Traits } from '../rows.ts'

/** Names of the seed characters. The first 45 belong to user 1, the others to user 2. */
export const characterNames = splitAtSpaces(`
  沈渡 苏晴 顾临舟 老船工 白芷 阿翎 守塔人 许沉舟 林知夏 陆沉 白无咎 洛川 苏锦 谢明渊 陈泊 鲛娘
  叶声 周野 裴照 崔小满 阮梨 江屿 赵大有 柳先生 方寻 昭宁 裴衍 维恩 艾琳 程远 念念 沈意 顾南风 云筝
  萧策 季安 编号九 阿满 老魏 小麦 七号 黑猫 温言 老县令 船长 青禾 陆言 龙女阿沅 养龙人 龙骨`)

const biographies = splitAtSpaces(`
  守着渡口的灯，不肯上岸，也不肯说为什么。
  听雨楼的医女，记得每一个没有付诊金的人。
  会修所有的钟，唯独不修自己的那一只。
  在旧书里捡别人夹进去的秘密。
  会认每一种纸的产地，却认不出写信的人。
  从不把话说完，笑之前总要先抿嘴。
  记得镇上所有人的生日，没有人记得他的。
  一半时间在赶路，另一半时间在后悔。
  说自己不怕黑，睡前总留一盏灯。
  把欠下的人情记在账本里，一笔也没还。`)
const modernNames = splitAtSpaces('维恩 艾琳 程远 念念 编号九 小麦 七号 温言')
const genders = ['male', 'female', 'male', 'unknown', 'female'] as const

const personalities = splitAtSpaces(`
  温和而固执，认定的事从不回头。
  嘴上不饶人，心里记着每个人的好。
  安静、细致，对陌生人保持礼貌的距离。
  爱笑，胆子大，做事总比说话快一步。`)
const mentalStates = splitAtSpaces(`
  怕被人忘记，所以把每件小事都做得很认真。
  还没有原谅从前的自己，也不打算提起。
  近来睡得很浅，总觉得有一件事没有做完。`)
const traitCodes: Record<keyof Traits, string> = {
  occupation: 'healer commoner artisan scholar merchant entertainer warrior ranger noble outlaw',
  family_bg: 'common destitute mysterious middle_class',
  wealth: 'moderate poor wealthy',
  alignment: 'neutral lawful rebel',
  social: 'loner cautious sociable',
  intellect: 'intuitive analytical wise_fool',
  motivation: 'protect truth freedom',
  belief: 'nature family individualism',
  childhood: 'normal trauma happy',
  relationship: 'single secret_crush bereaved',
}
const traitsOf = (index: number) =>
  Object.fromEntries(
    Object.entries(traitCodes).map(([trait, choices]) => [trait, pick(splitAtSpaces(choices), index)]),
  )

export const seedOcCharacters = () =>
  tableOf(
    characterNames.map((name, index): OcCharacterRow => ({
      ...(traitsOf(index) as unknown as Traits),
      id: index + 1,
      user_id: owner(index, 45),
      name,
      gender: pick(genders, index),
      era: modernNames.includes(name) ? 'modern' : 'ancient',
      age: index % 6 === 5 ? 0 : 17 + ((index * 7) % 40),
      biography: pick(biographies, index),
      personality: pick(personalities, index),
      mental_state: pick(mentalStates, index),
      portrait_url: picture(600, 800, name, 'portrait'),
      portrait_thumb_url: picture(240, 320, name, 'portrait'),
      publish_type: isShared(index) ? 'co_create' : 'private',
      race_code: pick(['human', 'elf', 'demon', 'spirit_beast'], index),
      like_count: likesOf(index),
      heat_score: heatOf(index),
      is_favorite: isFavorite(index),
    })),
  )
