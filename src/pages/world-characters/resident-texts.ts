import type { Resident } from '@/api/records/world'
import { numberOrZero } from '@/api/replies'

const genders: Record<string, string> = { male: '男', female: '女', unknown: '未知', other: '其他' }
const races: Record<string, string> = {
  human: '人类',
  elf: '精灵',
  orc: '兽人',
  dwarf: '矮人',
  demon: '恶魔',
  angel: '天使',
  undead: '亡灵',
  beast: '兽族',
  dragon: '龙族',
  other: '其他',
}
const labelOf = (names: Record<string, string>, code = '') => (Object.hasOwn(names, code) ? names[code] : '')

export const worldCharacterMetaLine = ({ gender, age, race_code }: Resident) =>
  [labelOf(genders, gender), numberOrZero(age) > 0 && `${age}岁`, labelOf(races, race_code)]
    .filter(Boolean)
    .join(' · ') || '暂无信息'

const splitTags = (tags: Resident['personality']) =>
  (Array.isArray(tags) ? tags : String(tags ?? '').split(/[,，、]/))
    .map((tag) => String(tag).trim())
    .filter(Boolean)

export const worldCharacterTags = ({ personality, motivation }: Resident) => [
  ...splitTags(personality).slice(0, 2),
  ...splitTags(motivation).slice(0, 1),
]
