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
const nameOf = (names: Record<string, string>, code = '') => (Object.hasOwn(names, code) ? names[code] : '')

export const metaLine = ({ gender, age, race_code }: Resident) =>
  [nameOf(genders, gender), numberOrZero(age) > 0 && `${age}岁`, nameOf(races, race_code)]
    .filter(Boolean)
    .join(' · ') || '暂无信息'

const wordsIn = (words: Resident['personality']) =>
  (Array.isArray(words) ? words : String(words ?? '').split(/[,，、]/))
    .map((word) => String(word).trim())
    .filter(Boolean)

/** What somebody is like, and what drives them. */
export const tagsOf = ({ personality, motivation }: Resident) => [
  ...wordsIn(personality).slice(0, 2),
  ...wordsIn(motivation).slice(0, 1),
]
