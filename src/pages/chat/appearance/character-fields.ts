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
const labelOf = (labels: Record<string, string>, code?: string | null) =>
  code ? (labels[code.toLowerCase()] ?? code) : ''

const fields = ['occupation', 'gender', 'age', 'race_code', 'era', 'personality', 'mental_state', 'biography']

/** The profile of the character. Some fields come with a readable label, the others are translated here. */
export const characterFields = (character: Partial<OcCharacter>) =>
  buildProfileFields(
    {
      ...character,
      occupation: character.occupation_label || character.occupation,
      gender: character.gender_label || labelOf(genders, character.gender),
      age: Number(character.age) || undefined,
      race_code: character.race_name,
      era: labelOf(eras, character.era),
    },
    fields,
  )
