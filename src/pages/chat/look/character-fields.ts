import type { OcCharacter } from '@/api/records/oc-character'
import { buildProfileFields } from '@/components/character/profile'

const genders: Record<string, string> = { male: '男', female: '女', other: '其他', unknown: '未知' }
const eras: Record<string, string> = {
  ancient: '古代',
  modern: '现代',
  future: '未来',
  fantasy: '奇幻',
  medieval: '中世纪',
  republic: '民国',
  cyberpunk: '赛博朋克',
  xianxia: '仙侠',
  wuxia: '武侠',
  other: '其他',
}
/** A character may have none. */
const named = (names: Record<string, string>, code?: string | null) =>
  code ? (names[code.toLowerCase()] ?? code) : ''

const shown = ['occupation', 'gender', 'age', 'race_code', 'era', 'personality', 'mental_state', 'biography']

/** Who somebody is talking with. A chat brings some of it in words. */
export const characterFields = (character: Partial<OcCharacter>) =>
  buildProfileFields(
    {
      ...character,
      occupation: character.occupation_label || character.occupation,
      gender: character.gender_label || named(genders, character.gender),
      age: Number(character.age) || undefined,
      race_code: character.race_name,
      era: named(eras, character.era),
    },
    shown,
  )
